// Each route is a page of its own: "#/new" is new.js, whose open() fills the body.

const route = /^#\/(\w+)/.exec(location.hash)?.[1] ?? "new";
import(`./${route}.js`).then(page => page.open());
