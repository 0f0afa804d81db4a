// The base of the two panels that ask for an account's name and password.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "engine/edit_box.h"

class AccountForm : public LayoutPanel<AccountForm>, public EditBoxDelegate {
protected:
    CCB_NODES(EditBox, edit_box_user, edit_box_pwd)

    void showRememberedAccount();
    bool checkFilledIn() const; // else a tip says what is missing

private:
    void editBoxReturned(EditBox* box) override;
};
