#include "Community/Control/CCBTodo.h"

CCB_PANEL(CCBTodo);

void CCBTodo::loadLayer() { touch(-18, -24); }
