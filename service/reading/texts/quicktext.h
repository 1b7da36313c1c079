// What kind of text one box holds, and its points: what styles for text boxes go by.
#pragma once

#include <QJsonObject>

// The shape is told with its letters, and with what stands around it. Empty for one without text.
QJsonObject quickTextJson(const QJsonObject& shape);
