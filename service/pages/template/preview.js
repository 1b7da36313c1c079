// The picture of the design under the mouse.

import { call, on, showPicture, start } from "../common/page.js";
import { element } from "../common/parts.js";

export async function open() {
    const picture = element("img", { className: "large", alt: "" });
    document.body.append(picture);
    on("showPreviewThumbnail", ({ imgUrl }) => showPicture(picture, `${imgUrl}/960x540.jpg`));
    await start({});
    call("webLoadFinish");
    call("showView");
}
