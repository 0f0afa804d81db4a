// A row of dots that shows which page is open.
#pragma once

#include "engine/node.h"

class QzListScrollViewPage : public Node {
public:
    static QzListScrollViewPage* create(int count);

    void setPageNum(int count);
    void setCurPageIndex(int index); // one outside the pages changes nothing

private:
    void setPagePoint();

    int count = 0;
    int current = -1;
};
