/*
 * Takes a dying delegate out of the TimerManager's list, so that no pointer to it stays there.
 */
#include "Utility/TimerDelegate.h"

#include "Utility/TimerManager.h"

TimerDelegate::~TimerDelegate() { std::erase(TimerManager::getInstance()->delegates, this); }
