// Panels and lines that a program has laid on a slide as a part of its design.
#pragma once

class Shape;

bool isDesignElement(const Shape& shape); // it is marked so in the file
