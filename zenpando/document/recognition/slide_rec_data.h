// "slideRecData": the readings of a slide as match requests carry them.
#pragma once

class QJsonObject;
class SlideRecContext;

void writeSlideRecData(const SlideRecContext& store, QJsonObject& request); // its other members stay
void readSlideRecData(SlideRecContext& store, const QJsonObject& request);  // in place of its readings
