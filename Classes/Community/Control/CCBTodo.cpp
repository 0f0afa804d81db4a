// Stands in for a feature that is still to come. Nothing in the game opens it.
#include "Controlls/LayoutPanel.h"

class CCBTodo : public LayoutPanel<CCBTodo, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/Todo.ccbi";

private:
    CCB_NODES(ControlButton, BtnClose)

    void loadLayer() override { touch(-18, -24); }
};

CCB_PANEL(CCBTodo);
