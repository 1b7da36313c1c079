// Designs for the current slide: "#/pane" is the strip below it, "#/filter" the grid of all that lies over it.

import { runFilter } from "./filter.js";
import { runPane } from "./pane.js";

const isFilter = location.hash.startsWith("#/filter");
document.body.append(document.getElementById(isFilter ? "filter" : "pane").content);
(isFilter ? runFilter : runPane)();
