// One picture, large.

import { call, showPicture } from "../common/page.js";
import { element } from "../common/parts.js";

export const texts = {
    en: { title: "Preview" },
    zh: { title: "预览" },
};

export async function open(frame) {
    const picture = element("img", { className: "large", alt: "" });
    showPicture(picture, (await call("getTransferData"))?.picture);
    frame.content.replaceChildren(picture);
    frame.ready();
}
