/*
 * Shows the notice either as text of its own or as a native web page over the text area. The
 * platform hooks create the panel and drive it as a plain Node. show() requests the file, and
 * onFileDataRecieved() parses it, lays it out and puts it into a scroll view, or closes the panel.
 * showWebPage() leaves a flag by which onExit() knows that there is a native page to close.
 */
#include "LoginLayer/CCBBulletinLayer.h"

#include "Controlls/HRichLabelTTF.h"
#include "Controlls/Placement.h"
#include "Controlls/QzScrollView.h"
#include "LoginLayer/BulletinText.h"
#include "Utility/HttpGetImg.h"
#include "engine/director.h"
#include "platform/OcProxy.h"
#include "platform/PlatformHooks.h"

#include <algorithm>
#include <cmath>

CCB_PANEL(CCBBulletinLayer)

namespace {

constexpr int listPriority = -109;
constexpr float lineSpacing = 1.5f;

Node* layOut(const std::vector<bulletin_text_node>& lines, float width) {
    // The total height comes first, because y grows upwards and the lines are set from the top
    // down. Two lines of size 20 take 30 each: y starts at 60, and the first is centred at 45.
    float y = 0;
    for (const bulletin_text_node& line : lines) y += line.fontSize * lineSpacing;
    Node* const page = QzContainLayer::create(listPriority);
    page->setContentSize({width, y});

    for (const bulletin_text_node& line : lines) {
        const float height = line.fontSize * lineSpacing;
        y -= height;
        if (line.text.empty()) continue;

        auto* const label = HRichLabelTTF::create(line.text, Fonts::bold, line.fontSize, line.color);
        if (line.color != Colors::white) label->setStroke(Colors::black, 1);
        place(page, label, {0, y + height / 2}, Anchor::left);
        shrinkInto(label, {width, 2 * height}); // lines are broken by count, not by measure
    }
    return page;
}

} // namespace

void CCBBulletinLayer::fillPlatformHooks() {
    PlatformHooks& hooks = platformHooks();
    hooks.createBulletin = [] { return create(); };
    hooks.loadBulletin = [](Node* bulletin, const std::string& url, bool asWebPage) {
        // The cast is unchecked: the node must be one that createBulletin made.
        auto* const panel = static_cast<CCBBulletinLayer*>(bulletin);
        if (asWebPage) panel->showWebPage(url);
        else panel->show(url);
    };
    hooks.setBulletinTitle = [](Node* bulletin, const std::string& title) {
        static_cast<CCBBulletinLayer*>(bulletin)->setTitle(title);
    };
}

void CCBBulletinLayer::showWebPage(const std::string& url) {
    const Size screen = Director::designSize(), area = textArea->getContentSize();
    OcProxy::Inst()->nativeOpenBulletin(url,
                                        std::trunc(screen.width),
                                        std::trunc(screen.height),
                                        std::trunc(area.width),
                                        std::trunc(area.height));
    showsWebPage = true;
}

void CCBBulletinLayer::show(const std::string& url) {
    showsWebPage = false;
    HttpGetImg::GetHttpFile(url, {this, &CCBBulletinLayer::onFileDataRecieved});
}

void CCBBulletinLayer::onFileDataRecieved(const std::string& bytes) {
    const Size area = textArea->getContentSize();
    const auto lines = readBulletin(bytes, area.width);
    // An empty list passes this test too, so XML without any text closes the panel just as
    // unreadable bytes do.
    if (!lines || std::ranges::all_of(*lines, &std::string::empty, &bulletin_text_node::text)) {
        logLine("Notify xml file parse from server failed!");
        return removeFromParent(); // nobody has asked for it
    }

    Node* const page = layOut(*lines, area.width);
    // A short page gets a view of its own height, moved up to the top of the area: with an area of
    // 300 and a page of 120, the view stands at 180.
    const float shown = std::min(area.height, page->getContentSize().height);
    textArea->removeAllChildren();
    QzScrollView* const view =
        textArea->addChild(QzScrollView::create(listPriority, {area.width, shown}, page));
    view->direction = ScrollView::Direction::vertical;
    view->position = {0, area.height - shown};
    view->setOffset(view->getMinOffset());
}

void CCBBulletinLayer::onExit() {
    // The flag is cleared as it is read, so one opened page is closed once.
    if (std::exchange(showsWebPage, false)) OcProxy::Inst()->nativeCloseBulletin();
    GrayLayer::onExit();
}
