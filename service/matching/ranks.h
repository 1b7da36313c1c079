// What the user's texts are to each other, and whether a plan for the deck's own look keeps it.
#pragma once

#include "service/matching/plan.h"

// Empty when nothing is lost.
QString lostRank(const SlideContent& content, const Reading& reading, const Plan& plan);
