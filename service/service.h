// Everything the service answers, put together; with the levers that tests use to bend an answer and to see what was
// asked. They are there only when PANDO_TEST_SERVICE is set: requests hold the user's slides and login, and everybody
// on this machine can ask.
#pragma once

#include "service/endpoints/assistant/assistant.h"
#include "service/endpoints/deck/decks.h"
#include "service/endpoints/diagram/smartdiagrams.h"
#include "service/endpoints/recommendations.h"
#include "service/endpoints/slide/matching.h"
#include "service/endpoints/slide/newslides.h"
#include "service/endpoints/slide/recognition.h"
#include "service/endpoints/slide/singleslide.h"
#include "service/endpoints/slide/summaries.h"
#include "service/endpoints/theme/stylecloning.h"
#include "service/schemes/colorcatalogue.h"
#include "service/secrets/keys.h"
#include "service/store/animations.h"
#include "service/store/designs.h"
#include "service/store/fontgroups.h"
#include "service/store/themes.h"
#include "service/store/uploads.h"

#include <QJsonArray>

class Service
{
public:
    Service(const QString& dataFolder, const Keys& keys, Designs& designs);

    HttpReply answer(const HttpRequest& request);

private:
    HttpReply signIn(const HttpRequest& request) const;
    QJsonArray seenBelow(const QString& path) const;
    void remember(const HttpRequest& request);

    Keys m_keys;
    Designs& m_designs;
    const Themes m_themes;
    const ColorCatalogue m_colorSchemes;
    const FontGroups m_fontGroups;
    const Animations m_animations;
    Painters m_painters;
    Uploads m_uploads;
    Studio m_studio;
    Recognition m_recognition;
    Matching m_matching;
    SingleSlide m_singleSlide;
    NewSlides m_newSlides;
    SmartDiagrams m_smartDiagrams;
    StyleCloning m_styleCloning;
    Recommendations m_recommendations;
    Assistant m_assistant;
    Summaries m_summaries;
    Decks m_decks;
    Routes m_routes;
    const bool m_isTested = qEnvironmentVariableIsSet("PANDO_TEST_SERVICE");
    QHash<QString, QVector<QJsonObject>> m_next; // path -> how its coming answers are bent
    QJsonArray m_seen;
};
