// Where the configuration service is, and what its answers mean. They go into Global.
#pragma once

#include <string>

struct HttpResponse;

namespace ServerConfig {

void init();                  // at launch: takes the host of the deployment that "game.cfg" chooses
const std::string& baseUrl(); // scheme and host, no slash at the end

// The server's time, and the addresses of the notice and the account service. False when the answer is of no
// use.
bool takeLoginConfig(const HttpResponse& response);

void onGetCfgResponse(const HttpResponse& response); // switches features on, never off

} // namespace ServerConfig
