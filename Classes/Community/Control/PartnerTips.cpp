/*
 * Sells the card or notes its use, then closes the tip.
 */
#include "Community/Control/PartnerTips.h"

#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"

void PartnerTips::Fun2() {
    // Goes first, because closing may free the tip and its card.
    sellAction(card);
    close();
}

void PartnerTips::cardUsed() {
    showLocalTip("partner_card_used");
    close();
    OnlineManager::sharedManager()->userGetPackageToOnline();
}
