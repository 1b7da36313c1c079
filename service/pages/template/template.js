// The routes: #/inline and #/dialog list the designs for a whole deck, #/preview shows one of them large.

import(location.hash.startsWith("#/preview") ? "./preview.js" : "./designs.js").then(page => page.open());
