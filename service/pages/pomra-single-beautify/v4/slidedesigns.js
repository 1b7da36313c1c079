// Designs for the current slide, as tiles: each shows the user's own slide in that design. The application tells which
// slide it is and leaves a copy of it with the service; all designs are made from that copy.
//
//     const designs = new SlideDesigns(list, { pictures, choose, onState });
//     designs.listen();

import { call, log, on, post, showPicture } from "/beautifypando/common/page.js";
import { tile } from "/beautifypando/common/parts.js";

const mostDesigns = 40;
const picturesAtOnce = 4;

export class SlideDesigns {
    #list;
    #options;
    #slide = null; // { kind, key, secret }, encrypted: as the services take it
    #turn = 0; // grows with each slide; answers for a former one are dropped
    #isListed = false;
    #designs = new Map(); // tile -> { item, isAsked, inSight, picture }
    #busy = false;
    #began = 0;
    #sight;

    // pictures(ids, slide)  gives [{ id, thumb_url, picture_url }]; designs that it leaves out don't fit
    // choose(item, tile)    a click
    // point(picture)        the pointer is over a design, or the focus: the address of its large picture; null: it has left
    // onState(name)         "loading", "designs", "empty", "blank", "offline" or "failed"
    // onSlide(slide)        another slide
    constructor(list, options) {
        this.#list = list;
        this.#options = options;
        this.#sight = new IntersectionObserver(entries => this.#see(entries), { root: list, rootMargin: "160px" });
        list.setAttribute("role", "listbox");
    }

    get slide() {
        return this.#slide;
    }

    listen() {
        on("notifyTabChange", news => this.#begin(news));
        on("notifyUploadFinish", news => this.#take(news));
    }

    // The application tells everything anew.
    retry() {
        this.#options.onState("loading");
        call("onScriptReady");
    }

    // The same designs, made in another way.
    showAnew() {
        const items = [...this.#designs.values()].map(design => design.item);
        ++this.#turn;
        this.#clear();
        this.#busy = false;
        this.#add(items);
    }

    #begin(news) {
        ++this.#turn;
        this.#clear();
        this.#isListed = this.#busy = false;
        this.#began = Date.now();
        this.#slide = { kind: news.tabLocate ?? "text", key: "", secret: "" };
        this.#options.onSlide?.(this.#slide);
        this.#options.onState(news.blankSlide ? "blank" : "loading");
        this.#slide.isBlank = Boolean(news.blankSlide);
    }

    // It comes again when the copy was renewed; what is shown stays.
    async #take(news) {
        if (!this.#slide || this.#slide.isBlank)
            return;
        this.#slide.key = news.encrypted_aes_key;
        this.#slide.secret = news.encrypted_slide;
        if (this.#isListed)
            return;
        this.#isListed = true;
        const turn = this.#turn;
        try {
            const { slideIds = [], masterIds = [] } = window.PresInfos?.id ?? {};
            const { items } = await post("/deliver/meta/v1/rec", {
                position: "PC-SINGLE-SLIDE-BEAUTIFY",
                limit: mostDesigns,
                filter: { slide_type: this.#slide.kind },
                user_slide_info: { used_slide_tdxs: slideIds, used_theme_tdxs: masterIds },
                mb_apps: [3],
                platform: 8,
                token: this.#slide.key,
                encrypt_data: this.#slide.secret,
            });
            if (turn === this.#turn)
                this.#add(items);
        } catch (error) {
            log("designs", error.message);
            if (turn !== this.#turn)
                return;
            this.#isListed = false;
            this.#options.onState(error instanceof TypeError ? "offline" : "failed");
        }
    }

    #clear() {
        this.#options.point?.(null);
        this.#sight.disconnect();
        this.#designs.clear();
        this.#list.replaceChildren();
    }

    #add(items) {
        this.#options.onState(items.length > 0 ? "designs" : "empty");
        items.forEach((item, i) => {
            const made = tile({ className: "offer" });
            made.setAttribute("aria-label", `${this.#options.label} ${i + 1}`);
            made.addEventListener("click", () => made.classList.contains("ready") && this.#options.choose(item, made));
            const design = { item, isAsked: false, inSight: false, picture: null };
            const point = () => design.picture && this.#options.point?.(design.picture);
            made.addEventListener("mouseenter", point);
            made.addEventListener("focus", () => made.matches(":focus-visible") && point());
            for (const leaving of ["mouseleave", "blur"])
                made.addEventListener(leaving, () => this.#options.point?.(null));
            this.#designs.set(made, design);
            this.#list.append(made);
            this.#sight.observe(made);
        });
    }

    #see(entries) {
        for (const { target, isIntersecting } of entries)
            if (this.#designs.has(target))
                this.#designs.get(target).inSight = isIntersecting;
        this.#goOn();
    }

    // A few at a time, as they come into sight.
    async #goOn() {
        const next = [...this.#designs].filter(([, design]) => design.inSight && !design.isAsked).slice(0, picturesAtOnce);
        if (this.#busy || next.length === 0)
            return;
        this.#busy = true;
        const turn = this.#turn;
        for (const [, design] of next)
            design.isAsked = true;
        try {
            const pictures = await this.#options.pictures(next.map(([, design]) => design.item.id), this.#slide);
            if (turn !== this.#turn)
                return;
            for (const [made, design] of next)
                this.#show(made, design, pictures.find(picture => picture.id === design.item.id));
            this.#tellTimes();
        } catch (error) {
            log("pictures", error.message);
            if (turn !== this.#turn)
                return;
            this.#options.onState(error instanceof TypeError ? "offline" : "failed");
        }
        this.#busy = false;
        this.#goOn();
    }

    #show(made, design, picture) {
        if (picture) {
            design.picture = picture.picture_url;
            showPicture(made.querySelector("img"), picture.thumb_url);
            made.classList.add("ready");
            return;
        }
        this.#sight.unobserve(made);
        this.#designs.delete(made);
        made.remove();
        if (this.#designs.size === 0)
            this.#options.onState("empty");
    }

    #tellTimes() {
        if (this.#began)
            call("uploadTimeInfo", { first_preview_response_time: Date.now() - this.#began });
        this.#began = 0;
    }
}
