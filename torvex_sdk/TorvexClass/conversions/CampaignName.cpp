/*
 * Extracts a country code and a price from the name of an ad campaign. parse() splits the same
 * text three times, independently: at '_' to find the country's name, and at '@' and '&' to find
 * the two factors of the price. codeOf() then looks the country up in the table. A name with the
 * wrong number of parts gives no result, while an unknown country or an unusable price only leaves
 * that value empty or 0.
 */
#include "torvex_sdk/TorvexClass/conversions/CampaignName.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <iterator>
#include <string_view>
#include <vector>

#include "engine/base/Strings.h"

namespace {

struct Country {
    const char* code;
    const char* name;
};

/// The countries by the names that the campaigns use. Some codes are older than today's standard.
constexpr Country S2S_COUNTRY_NAME_TABLE[] = {
    // clang-format off
    {"AD", "安道尔共和国"}, {"AE", "阿拉伯联合酋长国"}, {"AF", "阿富汗"}, {"AG", "安提瓜和巴布达"},
    {"AI", "安圭拉岛"}, {"AL", "阿尔巴尼亚"}, {"AM", "亚美尼亚"}, {"AO", "安哥拉"}, {"AR", "阿根廷"},
    {"AT", "奥地利"}, {"AU", "澳大利亚"}, {"AZ", "阿塞拜疆"}, {"BB", "巴巴多斯"}, {"BD", "孟加拉国"},
    {"BE", "比利时"}, {"BF", "布基纳法索"}, {"BG", "保加利亚"}, {"BH", "巴林"}, {"BI", "布隆迪"},
    {"BJ", "贝宁"}, {"BL", "巴勒斯坦"}, {"BM", "百慕大群岛"}, {"BN", "文莱"}, {"BO", "玻利维亚"},
    {"BR", "巴西"}, {"BS", "巴哈马"}, {"BW", "博茨瓦纳"}, {"BY", "白俄罗斯"}, {"BZ", "伯利兹"},
    {"CA", "加拿大"}, {"CF", "中非共和国"}, {"CG", "刚果"}, {"CH", "瑞士"}, {"CK", "库克群岛"},
    {"CL", "智利"}, {"CM", "喀麦隆"}, {"CN", "中国"}, {"CO", "哥伦比亚"}, {"CR", "哥斯达黎加"},
    {"CU", "古巴"}, {"CY", "塞浦路斯"}, {"CZ", "捷克"}, {"DE", "德国"}, {"DJ", "吉布提"},
    {"DK", "丹麦"}, {"DO", "多米尼加共和国"}, {"DZ", "阿尔及利亚"}, {"EC", "厄瓜多尔"}, {"EE", "爱沙尼亚"},
    {"EG", "埃及"}, {"ES", "西班牙"}, {"ET", "埃塞俄比亚"}, {"FI", "芬兰"}, {"FJ", "斐济"}, {"FR", "法国"},
    {"GA", "加蓬"}, {"GB", "英国"}, {"GD", "格林纳达"}, {"GE", "格鲁吉亚"}, {"GF", "法属圭亚那"},
    {"GH", "加纳"}, {"GI", "直布罗陀"}, {"GM", "冈比亚"}, {"GN", "几内亚"}, {"GR", "希腊"},
    {"GT", "危地马拉"}, {"GU", "关岛"}, {"GY", "圭亚那"}, {"HK", "香港特别行政区"}, {"HN", "洪都拉斯"},
    {"HT", "海地"}, {"HU", "匈牙利"}, {"ID", "印度尼西亚"}, {"IE", "爱尔兰"}, {"IL", "以色列"},
    {"IN", "印度"}, {"IQ", "伊拉克"}, {"IR", "伊朗"}, {"IS", "冰岛"}, {"IT", "意大利"}, {"JM", "牙买加"},
    {"JO", "约旦"}, {"JP", "日本"}, {"KE", "肯尼亚"}, {"KG", "吉尔吉斯坦"}, {"KH", "柬埔寨"}, {"KP", "朝鲜"},
    {"KR", "韩国"}, {"KT", "科特迪瓦共和国"}, {"KW", "科威特"}, {"KZ", "哈萨克斯坦"}, {"LA", "老挝"},
    {"LB", "黎巴嫩"}, {"LC", "圣卢西亚"}, {"LI", "列支敦士登"}, {"LK", "斯里兰卡"}, {"LR", "利比里亚"},
    {"LS", "莱索托"}, {"LT", "立陶宛"}, {"LU", "卢森堡"}, {"LV", "拉脱维亚"}, {"LY", "利比亚"},
    {"MA", "摩洛哥"}, {"MC", "摩纳哥"}, {"MD", "摩尔多瓦"}, {"MG", "马达加斯加"}, {"ML", "马里"},
    {"MM", "缅甸"}, {"MN", "蒙古"}, {"MO", "澳门"}, {"MS", "蒙特塞拉特岛"}, {"MT", "马耳他"},
    {"MU", "毛里求斯"}, {"MV", "马尔代夫"}, {"MW", "马拉维"}, {"MX", "墨西哥"}, {"MY", "马来西亚"},
    {"MZ", "莫桑比克"}, {"NA", "纳米比亚"}, {"NE", "尼日尔"}, {"NG", "尼日利亚"}, {"NI", "尼加拉瓜"},
    {"NL", "荷兰"}, {"NO", "挪威"}, {"NP", "尼泊尔"}, {"NR", "瑙鲁"}, {"NZ", "新西兰"}, {"OM", "阿曼"},
    {"PA", "巴拿马"}, {"PE", "秘鲁"}, {"PG", "巴布亚新几内亚"}, {"PH", "菲律宾"}, {"PK", "巴基斯坦"},
    {"PL", "波兰"}, {"PR", "波多黎各"}, {"PT", "葡萄牙"}, {"PY", "巴拉圭"}, {"QA", "卡塔尔"},
    {"RO", "罗马尼亚"}, {"RU", "俄罗斯"}, {"SA", "沙特阿拉伯"}, {"SB", "所罗门群岛"}, {"SC", "塞舌尔"},
    {"SD", "苏丹"}, {"SE", "瑞典"}, {"SG", "新加坡"}, {"SI", "斯洛文尼亚"}, {"SK", "斯洛伐克"},
    {"SL", "塞拉利昂"}, {"SM", "圣马力诺"}, {"SN", "塞内加尔"}, {"SO", "索马里"}, {"SR", "苏里南"},
    {"ST", "圣多美和普林西比"}, {"SV", "萨尔瓦多"}, {"SY", "叙利亚"}, {"SZ", "斯威士兰"}, {"TD", "乍得"},
    {"TG", "多哥"}, {"TH", "泰国"}, {"TJ", "塔吉克斯坦"}, {"TM", "土库曼斯坦"}, {"TN", "突尼斯"},
    {"TO", "汤加"}, {"TR", "土耳其"}, {"TT", "特立尼达和多巴哥"}, {"TW", "台湾"}, {"TZ", "坦桑尼亚"},
    {"UA", "乌克兰"}, {"UG", "乌干达"}, {"US", "美国"}, {"UY", "乌拉圭"}, {"UZ", "乌兹别克斯坦"},
    {"VC", "圣文森特岛"}, {"VE", "委内瑞拉"}, {"VN", "越南"}, {"YE", "也门"}, {"YU", "南斯拉夫"},
    {"ZA", "南非"}, {"ZM", "赞比亚"}, {"ZR", "扎伊尔"}, {"ZW", "津巴布韦"},
    // clang-format on
};

// Compares the text itself, byte by byte, so the name must match the table's spelling exactly:
// "美国" gives "US", and a name that is not listed gives "".
std::string codeOf(std::string_view name) {
    const auto* const found =
        std::find_if(std::begin(S2S_COUNTRY_NAME_TABLE), std::end(S2S_COUNTRY_NAME_TABLE),
                     [&](const Country& country) { return country.name == name; });
    return found == std::end(S2S_COUNTRY_NAME_TABLE) ? "" : found->code;
}

// Dropping empty parts makes leading, trailing and doubled separators count for nothing: "a__b_"
// gives just "a" and "b". parse() relies on this for its counts and for a first word that is not
// empty.
std::vector<std::string> splitWithoutEmptyParts(const std::string& text, char separator) {
    std::vector<std::string> parts = engine::split(text, separator);
    std::erase(parts, "");
    return parts;
}

// strtod() reads the number at the start and ignores what follows, so "1.5x" gives 1.5 and "abc"
// gives 0. It also accepts "inf" and "nan", which parse() must catch.
float readFactor(const std::string& text) {
    return static_cast<float>(std::strtod(text.c_str(), nullptr));
}

}  // namespace

std::optional<CampaignName> CampaignName::parse(const std::string& name) {
    const std::vector<std::string> words = splitWithoutEmptyParts(name, '_');
    const std::vector<std::string> atParts = splitWithoutEmptyParts(name, '@');
    const std::vector<std::string> andParts = splitWithoutEmptyParts(name, '&');
    // The exact counts make the indices below valid. Since empty parts are dropped, each factor
    // needs text on both sides of its pair of marks: "x@1@" has only two parts and is refused. The
    // first word has at least one character, so substr(1) cannot throw.
    if (words.size() != 8 || atParts.size() != 3 || andParts.size() != 3)
        return {};
    // One letter precedes the country.
    const std::string country = codeOf(std::string_view(words[0]).substr(1));
    // With three parts, the middle one is what stands between the two marks.
    const float price = readFactor(atParts[1]) * readFactor(andParts[1]);
    // Two finite factors can still overflow a float, as 1e30 * 1e30 does; infinity and NaN become
    // 0 so that they do not reach sums of prices. The country may be "" here, and the result still
    // counts as parsed.
    return CampaignName{country, std::isfinite(price) ? price : 0};
}
