/*
 * Splits an http or https address into scheme, host, port and target, and works out where a link
 * on such a page leads. parse() checks the host and the port; follow() sends links that name a
 * host through it, and for others copies the current address and replaces the target. Both refuse
 * with nullopt. isProtected() relies on the form in which parse() stores a host: small letters, no
 * brackets.
 */
#include "engine/net/Url.h"

#include <arpa/inet.h>
#include <strings.h>

#include <algorithm>
#include <charconv>
#include <iterator>

namespace engine {
namespace {

constexpr std::string_view plainScheme = "http://";
constexpr std::string_view secureScheme = "https://";

bool hasScheme(std::string_view text, std::string_view scheme) {
    // The size is tested first, because a view has no terminating zero that would stop
    // strncasecmp(). A scheme with nothing after it does not count.
    return text.size() > scheme.size() && strncasecmp(text.data(), scheme.data(), scheme.size()) == 0;
}

bool isControl(char c) {
    // Where char is signed, bytes above 0x7f would be negative and pass for control characters.
    const auto byte = static_cast<unsigned char>(c);
    return byte < ' ' || byte == 0x7f;
}

/// Encodes the characters of a link that no request may contain. Servers often leave that to the browser.
std::string encodeLink(std::string_view link) {
    constexpr char digits[] = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : link) {
        const auto byte = static_cast<unsigned char>(c);
        // The byte 0xC3 becomes %C3. A '%' is kept, so that escapes already in the link survive.
        if (c == ' ' || byte > 0x7f)
            encoded.append({'%', digits[byte / 16], digits[byte % 16]});
        else
            encoded += c;
    }
    return encoded;
}

char toLower(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

}  // namespace

std::optional<Url> Url::parse(std::string_view text) {
    Url url;
    url.secure = hasScheme(text, secureScheme);
    if ((!url.secure && !hasScheme(text, plainScheme)) || std::any_of(text.begin(), text.end(), isControl))
        return {};
    text.remove_prefix((url.secure ? secureScheme : plainScheme).size());

    const size_t hostEnd = std::min(text.find_first_of("/?#"), text.size());
    std::string_view host = text.substr(0, hostEnd);
    url.target = text.substr(hostEnd);
    // With ?x=1 right behind the host, the target becomes /?x=1.
    if (!url.target.starts_with('/'))
        url.target.insert(0, "/");

    url.port = url.secure ? 443 : 80;
    // The address of an IPv6 host has colons too, but stands in brackets.
    const size_t colon = host.rfind(':');
    if (colon != std::string_view::npos && host.find(']', colon) == std::string_view::npos) {
        const char* const end = host.data() + host.size();
        // An empty, overflowing or partly numeric port is refused. [::1]:8080 gives port 8080,
        // while [::1] keeps the default.
        const auto [rest, error] = std::from_chars(host.data() + colon + 1, end, url.port);
        if (error != std::errc() || rest != end || url.port <= 0 || url.port > 65535)
            return {};
        host = host.substr(0, colon);
    }
    if (host.starts_with('[') && host.ends_with(']'))
        host = host.substr(1, host.size() - 2);
    // Small letters, because the HTTP library compares the host with the names in a certificate letter by
    // letter.
    std::transform(host.begin(), host.end(), std::back_inserter(url.host), toLower);
    return url.host.empty() ? std::nullopt : std::optional(url);
}

std::optional<Url> Url::follow(std::string_view link) const {
    // What follows is for the reader of a page, not for its server.
    const std::string encoded = encodeLink(link.substr(0, link.find('#')));
    link = encoded;
    if (secure && hasScheme(link, plainScheme))
        return {};
    if (hasScheme(link, plainScheme) || hasScheme(link, secureScheme))
        return parse(link);
    if (link.starts_with("//"))
        return parse((secure ? "https:" : "http:") + std::string(link));
    // A link that was only a fragment is empty by now.
    if (link.empty() || std::any_of(link.begin(), link.end(), isControl))
        return {};
    // Scheme, host and port stay. From the target /a/b?x=1, the link ?y=2 leads to /a/b?y=2, and c
    // leads to /a/c.
    Url url = *this;
    const std::string_view path = std::string_view(target).substr(0, target.find('?'));
    if (link.starts_with('/'))
        url.target = link;
    else if (link.starts_with('?'))
        url.target = std::string(path).append(link);
    else
        url.target = std::string(path.substr(0, path.rfind('/') + 1)).append(link);
    return url;
}

bool Url::isProtected() const {
    constexpr in_addr_t loopbackNetwork = 127;
    in_addr address{};
    return secure || host == "localhost" || host == "::1" ||
           (inet_pton(AF_INET, host.c_str(), &address) == 1 &&
            ntohl(address.s_addr) >> 24 == loopbackNetwork);
}

}  // namespace engine
