// Which slides a change goes to. Features differ in that, so there is a list for each way. Positions count from 0;
// an empty list says that there is nothing to change.
#pragma once

#include "host/base/result.h"

#include <QVector>

#include <set>

class CustomLayout;
class Design;
class _Presentation;

namespace BEAUTIFYDOCUMENT
{

int getSelectedSlideCount();
bool hasMultipleSelectedSlides();

QVector<int> getSelectedSlideIndexes();       // in the order of the selection, each slide once
QVector<int> getSortedSelectedSlideIndexes(); // ascending; a slide that is selected twice stands there twice

std::set<int> collectSelectedMasterIds();
QVector<int> getSlidesSharingSelectedMasters(_Presentation* presentation); // the selected ones are among them

QVector<int> slidesUsingDesign(const Design* design);
QVector<int> slidesUsingLayout(const CustomLayout* layout);
// Of all designs that come from this template, one design after the other. Without a category or an index there are
// none.
QVector<int> slidesOfTemplateDesigns(_Presentation* presentation, const QString& category, const QString& index);

// The slides that a change of design goes to: those of the selected designs in the master view; elsewhere the
// selected ones, or all when fewer than two are selected.
QVector<int> collectTargetSlideIndexes(_Presentation* presentation);

// Positions beyond the last slide are left out.
HRESULT selectSlidesByIndexes(const QVector<int>& indexes);
HRESULT selectActivePresentationSlide(int number); // from 1

// Of the first selected slide's master; 24 when there is none.
int getSelectedMasterLayoutCount();

} // namespace BEAUTIFYDOCUMENT
