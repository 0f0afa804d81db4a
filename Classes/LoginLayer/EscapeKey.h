// What Escape does on a desktop, where people expect it to close what is open.
#pragma once

// Presses what closes the foremost panel, box or page, or pauses the fight. False on the title and in the
// street, where nothing is open: there the key asks whether to quit, as a phone's back key does.
bool closeWhatIsOpen();
