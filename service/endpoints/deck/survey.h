// The survey about beautified documents: how often it may come, and the answers.
#pragma once

#include "service/http/routes.h"

void addSurveyRoutes(Routes& routes, const QString& dataFolder);
