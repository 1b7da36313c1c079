// The series of charts and their points in the accents of a theme, in turn. Those in grey stand back behind the others,
// and go on doing so.
#pragma once

class Shape;

void giveAccentsToChart(Shape& shape);
