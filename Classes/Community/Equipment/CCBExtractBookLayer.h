// Turns the patterns that the player has no use for into whetstones. It lies over the smithy.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/SlotButtons.h"
#include "Controlls/LayoutPanel.h"

class CCBExtractBookLayer : public LayoutPanel<CCBExtractBookLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Equipment/CCBExtractBookLayer.ccbi";

    CCBExtractBookLayer();
    void selectBook(u32 patternId); // for one that is not held, the first

private:
    CCB_NODES(ListBox, SprBookBg)
    CCB_NODES(MaterialButton, SprSelectBook)
    CCB_NODES(SlotButton, SprStrengthenSton)
    CCB_NODES(Label, LblKind)
    CCB_NODES(ControlButton, BtnExtract, BtnAutoExtract)
    CCB_SELECTORS(onBtnExtract, onBtnAutoExtract)
    CCB_OBSERVE("BAGCHANGE_NOTE", refreshBookList)

    void loadLayer() override;
    void refreshBookList() { selectBook(selectedId); }
    void showSelectedBook();
    void onBtnExtract();
    void onBtnAutoExtract();
    void sayNoBooks();
    void ask(const char* titleKey, const char* questionKey, u32 mode, u32 patternId, u32 count);
    void extract(u32 mode, u32 patternId, u32 count);
    void onExtracted(const Payload& news);

    u32 selectedId = 0;
    PendingRequest extracting;
};
