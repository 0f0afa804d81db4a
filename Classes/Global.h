// Values of the whole process that launch fills and everybody reads: the screen, switches, the tabs last
// shown, addresses from the login configuration. Main thread only.
#pragma once

#include "engine/geometry.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// A friend in the ranking, in the friend notices and in challenges.
struct QQFriendInfo_t {
    enum Kind : std::uint8_t { gameFriend, platformFriend };

    std::string openId, nickname, gender, pictureUrl; // from the open platform
    Kind kind = gameFriend;
    std::uint32_t userId = 0;
    std::uint32_t fightPoints = 0;
    std::uint16_t role = 0;
    std::uint16_t level = 0;
    std::string name;
    std::int32_t rank = 0; // from 1
    std::uint32_t noticeKind = 0;
    std::uint32_t noticeTime = 0;
    std::uint32_t ownGreetTime = 0; // when the friend greeted last, in the server's seconds
    std::uint32_t greetedTime = 0;  // when the player last greeted the friend
};

struct Global {
    // At launch, once the texts are loaded: the geometry for a design size, the numerals and the channel id.
    static void initGlobalParams(float width, float height);
    static void loadString(); // the numerals

    static bool isShareEnabled() { return false; }
    static bool isGameFriendRank() { return true; }
    static bool isBlueVipSystemEnabled();

    // The visible design area.
    static inline float _screen_width = 960;
    static inline float _screen_height = 640;
    static inline Point _screen_middle{480, 320};

    // In a battle: how far the hero may go on the screen, and where the map starts to scroll under a runner.
    static inline float _role_left_clip_pos_x = 80;
    static inline float _role_right_clip_pos_x = 880;
    static inline float _role_running_left_clip_pos_x = 470;
    static inline float _role_running_right_clip_pos_x = 480;
    static constexpr float _jump_accelerated_speed_y = -0.7f; // a frame, of jumping units and drops

    static inline std::array<std::string, 13> _str_chinese_numerral; // 0 to 12 in words, for titles

    static inline bool _isShow_onlineBonus_effct = true;

    // Switched on by the remote configuration.
    static inline bool _open_cdkey = false;
    static inline bool _open_weixinpay = false;
    static inline bool _open_alipay = false;

    static inline std::vector<QQFriendInfo_t> QQFriendInfoArr;   // of the open platform
    static inline std::vector<QQFriendInfo_t> GameFriendInfoArr; // of the game

    // The tab last shown; -1 for none.
    static inline int _activity_tab_index = 2;
    static inline int _bulletin_tab_index = -1;
    static inline int _recharge_tab_index = -1;

    static inline std::string _login_url; // of the account service, with its own "?"

    // From the phone.
    static inline int _android_version_code = 0;
    static inline std::string _android_sd_path;

    // From the login configuration and the resource check.
    static inline std::int64_t _begin_time = 0; // the server's time before any game login
    static inline std::string _update_url, _bulletin_url, _package_url, _so_url;

    // What nothing in the game reads today.
    static inline std::string _bundle_version_str, _guset_open_id, _android_sd_path_weixin, _share_icon_url;
    static inline std::string _package_md5, _so_md5, _so_version;
    static inline bool _go_bind_id = false;
    static inline bool _bset_kmenuranktag_effect = false; // the ranking button's effect is pending
    static inline int _welfare_tab_index = 1;
};
