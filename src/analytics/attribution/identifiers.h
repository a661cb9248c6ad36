#pragma once

#include <string>

// The identifiers by which the collector ties an installation to an advertisement. They are digests of the device's
// random id, so they stay the same from run to run and tell nothing about the machine.
namespace QMAttribution {

// Differs from application to application.
std::string AdId(int appId);
std::string AttributionId();

} // namespace QMAttribution
