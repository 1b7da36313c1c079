/*
 * Makes and destroys copilot channels behind plain C names; the caller owns a channel until it
 * passes it to DestroyCopilotChannel.
 */
#include "host/addons/copilotchannel.h"

extern "C" {

ICopilotSessionChannel* CreateCopilotSessionChannel()
{
    return new CopilotChannel;
}

void DestroyCopilotChannel(ICopilotSessionChannel* channel)
{
    delete channel;
}
}
