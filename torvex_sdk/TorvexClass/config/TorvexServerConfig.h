#pragma once

#include <map>
#include <memory>
#include <string>

#include <nlohmann/json_fwd.hpp>

/// The app's ad configuration file, and the few parameters that the maker's servers can change. The main
/// thread only.
class TorvexServerConfig {
public:
    static TorvexServerConfig* getInstance();

    /// Reads the ad configuration file, draws once per install whether the player is sampled for statistics,
    /// and asks for an update of the app if the parameters demand one. A file that cannot be read ends the
    /// app with a dialog, and the previous configuration stays.
    void init(int abTestValue);
    /// Reads the file again. Its parameters replace those that a server has sent.
    void reloadConfig();

    /// Returns the ad configuration file's content, which is the JSON string "" until the file was read. The
    /// reference is valid until the next init() or reloadConfig().
    const nlohmann::json& getJsonServerConfig() const { return *jsonServerConfig_; }
    /// Returns a parameter, or "" if it is missing or not a text.
    std::string getParametersForKey(const std::string& key) const;
    /// Takes the parameters from a server's configuration, if it has any, and demands an update of the app if
    /// they say so. A text that is not JSON is ignored.
    void updateJsonParameters(const std::string& text);

    /// Keep a server's configuration for this version of the app.
    void setServerConfig(const std::string& text);
    std::string getServerConfig() const;

    /// Returns true if the network is available and the parameters name a newer version of the app.
    bool isGameUpdatePrompt() const;
    /// Shows the dialog that leads to the newer version's store page.
    void gameUpdateToStore() const;

private:
    TorvexServerConfig();
    ~TorvexServerConfig();

    void takeParameters(const nlohmann::json& config, const std::string& name);
    void forceUpdateIfDemanded() const;
    int getNumber(const std::string& key) const;

    int abTestValue_ = 0;
    std::unique_ptr<nlohmann::json> jsonServerConfig_;
    std::map<std::string, std::string> parameters_;
};
