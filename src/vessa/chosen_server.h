#pragma once

#include <string_view>

namespace Vessa {

// Points every host of Deployment::Current() at one server, such as "http://127.0.0.1:8080", and moves the user's folders to
// ones of that server's own: a session shown to another service is refused, and that ends in a log-out. Call it before anything
// is read or written, but after UserFolders::Redirect. Throws std::invalid_argument for what is no such address.
void UseServer(std::string_view address);

// Whether the services answer this game alone. There is then no other device to link, and nobody reads what is sent to the
// support.
void SetPrivateServices(bool value);
bool HasPrivateServices();

} // namespace Vessa
