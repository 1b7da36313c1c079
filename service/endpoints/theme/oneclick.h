// What a change of theme with one click asks: which theme, and where its files lie.
#pragma once

#include "service/http/routes.h"

class Keys;
class Themes;

void addOneClickRoutes(Routes& routes, const Keys& keys, const Themes& themes); // both outlive the routes
