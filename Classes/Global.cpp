/*
 * Derives the shared screen values from one design size, loads the words for the numerals and
 * hands the channel code to the platform proxy.
 */
#include "Global.h"

#include "Utility/ConfigTXT.h"
#include "Utility/LocalLanguage.h"
#include "platform/OcProxy.h"
#include "platform/ThirdPlatform.h"

void Global::initGlobalParams(float width, float height) {
    _screen_width = width;
    _screen_height = height;
    _screen_middle = {width / 2, height / 2};
    // The right limit mirrors the left one: with a width of 960 and a left limit of 80 it is 880.
    _role_right_clip_pos_x = width - _role_left_clip_pos_x;
    _role_running_left_clip_pos_x = width / 2 - 10;
    _role_running_right_clip_pos_x = width / 2;
    loadString();

    OcProxy::Inst()->offerChannelId(ConfigTXT::getInstance()->readString("ChannelCode"));
}

void Global::loadString() {
    for (std::size_t number = 0; number < _str_chinese_numerral.size(); ++number) {
        _str_chinese_numerral[number] = LocalLanguage::getLocalString("chinese_" + std::to_string(number));
    }
    // Only zero has a substitute; another numeral whose text is empty stays empty.
    if (_str_chinese_numerral[0].empty()) _str_chinese_numerral[0] = "0";
}

bool Global::isBlueVipSystemEnabled() {
    return ThirdPlatform::LoginPlatformId() == ThirdPlatform::blueVipLogin;
}
