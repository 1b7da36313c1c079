#pragma once

// An add-on for styles of tables may want to follow each new one. Without it nothing happens.
void tellTableStyles();
