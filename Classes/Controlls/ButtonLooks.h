// Switches buttons between their looks: ready, greyed, burning for attention.
#pragma once

#include "engine/control_button.h"

class QzButton;

namespace CommonUtility {

// Mirrored, an arrow points the other way.
ControlButton* createControlButton(const std::string& normalImage,
                                   const std::string& highlightImage,
                                   float width,
                                   float height,
                                   bool mirrored = false);

// Gives it that picture and its size, and this handler in place of all others.
void setButtonEnableImg(ControlButton* button, const std::string& image, Callback<Node*> onTap);

// A button that looks disabled but still answers, to say why: a grey substitute stands in its place.

void setDisabledButton(ControlButton* button,
                       const std::string& greyImage,
                       float fontSize,
                       Callback<Node*> onTap);
void setButtonEnableState(ControlButton* button,
                          bool enabled,
                          const std::string& greyImage,
                          float fontSize,
                          Callback<Node*> onGreyTap);
void setButtonVisible(ControlButton* button, bool visible); // hiding it drops its substitute

// A flame that runs round a node; there is never more than one.

inline constexpr int effectTag = 1982;
void createButtonEffect(Node* node, Rect rect);
void removeButtonEffect(Node* node);
void setBtnState(ControlButton* button, bool enabled); // it burns while it is enabled

// Grey

void setNodeGrayState(Node* node, bool gray); // of a sprite or a nine-patch
void grayControlButtonDisabledState(ControlButton* button);

// Not enabled, it is grey in every state, and still answers. Without a grey picture one is derived.
void setButtonGrayBg(QzButton* button,
                     bool enabled,
                     const std::string& image,
                     const std::string& grayImage = {});

} // namespace CommonUtility
