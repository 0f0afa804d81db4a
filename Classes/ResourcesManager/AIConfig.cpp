/*
 * Reads each AI_TREE into a vector of nodes and files it under its ID for getAIFromID(). The
 * fields that all nodes share come first, then nodeType decides whether judges or policies follow.
 * One bad node ends the whole load with false.
 */
#include "ResourcesManager/AIConfig.h"

#include "engine/log.h"

namespace {

bool readNode(ConfReader element, AIJudgeTreeNode_t& node) {
    std::string type;
    if (!element.read(node) || !element.require<Str<19>>("nodeType", type)) return false;
    // Naming the base type makes read() fill the judge part of the node.
    if (type == "JUDGE") return element.read<AIJudge_t>(node);
    if (type == "POLICY") return element.readList("AI_POLICY", node.policies);
    logLine("load AI config nodeType error!");
    return false;
}

} // namespace

bool AIConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"AIConfig::loadAIFromXML xmlParseDoc AiConfig.xml failded",
                                     "AIConfig::loadAIFromXML xmlDocGetRootElement AiConfig.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("AI_TREE")) {
            u16 id = 0;
            if (!element.require<u16>("ID", id)) return false;
            AIJudgeTree tree;
            // Nodes must stay in file order, because childId is a place counted from 1: childId 3
            // means tree[2].
            for (ConfReader node : element.children("TREE_NODE"))
                if (!readNode(node, tree.emplace_back())) return false;
            trees.add(id, std::move(tree));
        }
        return true;
    });
}

void AIConfig::unload() { *this = {}; }

const AIJudgeTree* AIConfig::getAIFromID(u16 treeId) const { return trees.find(treeId); }
