// Stands in for a feature that is still to come.
#pragma once

#include "Controlls/LayoutPanel.h"

class CCBTodo : public LayoutPanel<CCBTodo, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/Todo.ccbi";

private:
    CCB_NODES(ControlButton, BtnClose)

    void loadLayer() override;
};
