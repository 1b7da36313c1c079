// The frames that a collage can have, above its offers: a click puts the pictures into these ones, in all places offered.

import { call } from "../common/page.js";
import { element, mark } from "../common/parts.js";

const tileSize = { width: 62, height: 36 };
const find = id => document.getElementById(id);

export class Frames {
    #choose;
    #count = 0;
    #chosen = null; // { crop, schema, name }

    // choose(collage): the offers are to be made with it; null: with the layouts that suit best.
    // onAdjusting(): the user goes on with the collage on the slide.
    constructor(choose, onAdjusting) {
        this.#choose = choose;
        find("wholePictures").onchange = () => {
            if (this.#chosen)
                this.#choose((this.#chosen = null));
            this.#fill();
        };
        find("adjust").onclick = async () => (await call("adjustCollage"))?.isOk && onAdjusting();
    }

    async show(denyCrop) {
        const current = await call("getCurrentCollageInfo");
        this.#count = current?.count ?? 0;
        this.#chosen = null;
        find("wholePictures").checked = denyCrop || (Boolean(current?.schema) && !current.crop);
        find("wholePictures").disabled = denyCrop;
        find("adjust").disabled = !current?.schema;
        await this.#fill();
        find("frames").hidden = this.#count < 2;
    }

    hide() {
        find("frames").hidden = true;
    }

    // After an apply or an undo.
    async update() {
        const current = await call("getCurrentCollageInfo");
        find("adjust").disabled = !current?.schema;
    }

    async #fill() {
        const crop = !find("wholePictures").checked;
        const answer = await call("getCollageSchema", {
            collageCount: String(this.#count),
            crop: String(crop),
            width: String(tileSize.width),
            height: String(tileSize.height),
        });
        const tiles = (answer?.data ?? []).map(({ schema, name, iamge }) => {
            const picture = element("img", { alt: "", ...tileSize, src: `data:image/svg+xml,${encodeURIComponent(iamge)}` });
            const tile = element("button", { className: "frame" }, picture);
            tile.setAttribute("role", "radio");
            tile.setAttribute("aria-label", schema);
            tile.onclick = () => {
                mark(find("frameTiles"), tile);
                this.#choose((this.#chosen = { crop, schema, name }));
            };
            return tile;
        });
        find("frameTiles").replaceChildren(...tiles);
        mark(find("frameTiles"), null);
    }
}
