// The numbers of the templates that a presentation was made with, so that the services offer others, or fitting ones.
#pragma once

#include <QList>
#include <QString>

class _Presentation;
class _Slide;

struct UsedTemplates {
    QList<int> slideIds;  // each once, in the order of the slides; that of the given slide comes last
    QList<int> masterIds; // the same of the masters
    QString slideId;      // of the given slide; empty when it comes from no template
};
UsedTemplates collectTemplateIds(_Presentation* presentation, const _Slide* current); // either may be null
