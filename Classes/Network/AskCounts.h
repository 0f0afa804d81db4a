// A panel that shows or spends items from outside the bag asks for their counts when it opens:
//
//     askOutsideCounts({trainingPill});
//
// "REFRESH_ALLITEM_COUNT_NOTE" tells when they have come. From then on HelpUtility::getItemCountByID, and so
// checkPrice and CurrencyLabel, know them, and they are asked for again each time that the bag arrives.
#pragma once

#include <cstdint>
#include <vector>

void askOutsideCounts(const std::vector<std::uint32_t>& itemIds);
