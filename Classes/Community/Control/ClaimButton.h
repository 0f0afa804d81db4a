// The button behind a reward. Claimable, it is red and a flame runs round it; before that it is grey, and a
// tap says why; afterwards a stamp stands in its place.
//
//     <ClaimButton name="BtnGet" handler="onGet" at="100%-90,50%"/>        also "text" and "size"
//     BtnGet->setState(ClaimState::notYet, reason);
#pragma once

#include "Controlls/QzButton.h"

enum class ClaimState { claimable, claimed, notYet, expired };

class ClaimButton : public QzButton {
public:
    ClaimButton();
    static ClaimButton* create(int priority, Callback<Node*> onClaim);

    void setState(ClaimState state, const std::string& tipWhileNotYet = {});
    ClaimState getState() const { return state; }

    void touchEnd() override; // calls onTouchEnd only while claimable
    std::string shownText() const override;

private:
    ClaimState state = ClaimState::notYet;
    std::string tip;
    Ref<Node> ornament; // the flame or the stamp
};
