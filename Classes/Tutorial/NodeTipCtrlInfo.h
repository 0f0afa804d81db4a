// Where the tutorial's pointer stands on its control.
#pragma once

// The side of the control on which the pointer's box stands. The last two may be combined.
enum TipAlignment : int { tipAutomatic = -1, tipRight = 0, tipLeft = 1, tipBelow = 0x10000 };

struct NodeTipCtrlInfo {
    int alignment = tipAutomatic;
    float dx = 0, dy = 0; // from the control's middle
    float scale = 1;      // of the ring, which is otherwise as large as the control
};
