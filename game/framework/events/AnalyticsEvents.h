// The names under which the game reports to the analytics services. Those that end in an underscore get a suffix.
#pragma once

#include <string_view>

namespace Taplo {

struct AnalyticsEvents {
    static constexpr std::string_view Rv = "rv";
    static constexpr std::string_view D0Rv = "d0rv";
    static constexpr std::string_view Int = "int";
    static constexpr std::string_view D0Int = "d0int";
    static constexpr std::string_view D1Rr = "d1rr";
    static constexpr std::string_view Ipu10 = "ipu10";
    static constexpr std::string_view Ipu15 = "ipu15";
    static constexpr std::string_view Ipu20 = "ipu20";
    static constexpr std::string_view Ipu25 = "ipu25";
    static constexpr std::string_view Diamond = "diamond";
    static constexpr std::string_view DiamondPrefix = "diamond_";
    static constexpr std::string_view Diamond1 = "diamond_1";
    static constexpr std::string_view Diamond2 = "diamond_2";
    static constexpr std::string_view Diamond3 = "diamond_3";
    static constexpr std::string_view Diamond4 = "diamond_4";
    static constexpr std::string_view Diamond5 = "diamond_5";
    static constexpr std::string_view Diamond6 = "diamond_6";
    static constexpr std::string_view Diamond7 = "diamond_7";
    static constexpr std::string_view GuardTool1To9 = "guardtool_1-9";
    static constexpr std::string_view GuardTool10To19 = "guardtool_10-19";
    static constexpr std::string_view GuardTool20To28 = "guardtool_20-28";
    static constexpr std::string_view GuardTool29 = "guardtool_29";
    static constexpr std::string_view LoadingStart = "loading_start";
    static constexpr std::string_view LoadingEnd = "loading_end";
    static constexpr std::string_view Tutorial = "tutorial";
    static constexpr std::string_view TutorialPrefix = "tutorial_";
    static constexpr std::string_view TutorialSkip = "tutorial_skip";
    static constexpr std::string_view TutorialFinish = "tutorial_finish";
    static constexpr std::string_view Home = "home";
    static constexpr std::string_view TapScreen = "tap_screen";
    static constexpr std::string_view FirstAction = "firstAction";
    static constexpr std::string_view MaxTrack = "MaxTrack";
    static constexpr std::string_view RvPrefix = "rv_";
    static constexpr std::string_view Offwall = "Offwall";
    static constexpr std::string_view Promotion = "Promotion";
    static constexpr std::string_view GameLevel = "GameLevel";
    static constexpr std::string_view OpenUi = "openui";
    static constexpr std::string_view CloseUi = "closeui";
    static constexpr std::string_view ButtonClick = "button_click";
    static constexpr std::string_view GameStart = "gamestart";
    static constexpr std::string_view GameOver = "gameover";
    static constexpr std::string_view GameRevive = "gamerevive";
    static constexpr std::string_view AppOpenWidth = "app_open_width";
    static constexpr std::string_view FlyGift = "flygift";
    static constexpr std::string_view SigninReward = "signin_reward";
    static constexpr std::string_view GetAfConversionCd = "GetAfConversionCd";
    static constexpr std::string_view ChangeGameState = "ChangeGameState";
    static constexpr std::string_view IapEvent = "iap_event";
    static constexpr std::string_view IapRevenue = "iap_revenue";
    static constexpr std::string_view HttpError = "http_error";
    static constexpr std::string_view DataError = "data_error";
    static constexpr std::string_view StoreClick = "StoreClick";
    static constexpr std::string_view FeedBack = "feed_back";
    static constexpr std::string_view DotLevelEvent = "DotLevelEvent";
    static constexpr std::string_view CountryCodeChange = "CountryCodeChange";
    static constexpr std::string_view TutorialStep = "TutorialStep";
    static constexpr std::string_view DailyTutorial = "DailyTutorial";
    static constexpr std::string_view Scratch1 = "Scratch1";
    static constexpr std::string_view Scratch3 = "Scratch3";
    static constexpr std::string_view FlyBox = "flyBox";
    static constexpr std::string_view ExchangeSkin = "exchangeSkin";
    static constexpr std::string_view ExchangeDiamond = "exchangeDiamond";
    static constexpr std::string_view GameGuide = "GameGuide";
};

}  // namespace Taplo
