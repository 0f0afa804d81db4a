// Attributes in rows that fill its box: the name, the value, and in green a remark such as "+12". A marked
// row has a star before it.
//
//     <AttributeRows name="Totals" at="20,20" size="420,140" columns="2" fontSize="17"/>
#pragma once

#include "engine/node.h"

class AttributeRows : public Node {
public:
    struct Row {
        std::uint32_t kind;
        std::int64_t value;
        std::string remark;
        bool marked = false;
    };

    static AttributeRows* create() { return new AttributeRows; }

    int columns = 1; // filled one after the other
    float fontSize = 19;

    void show(const std::vector<Row>& rows);
};

std::string gainText(std::int64_t gain); // "+12"; empty for none
