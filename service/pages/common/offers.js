// Designs for the current slide, as tiles: each shows the user's own slide in that design, large while it is pointed
// at, and a click puts it in the slide's place. For pages whose page API is a KxSmartBeautifyJsApiBase.
//
//     const offers = new Offers(list, { onApplied, onProblem });
//     const keys = await uploadSlide();
//     await offers.begin(keys);
//     offers.add((await matchDesigns("features/v2", keys, { page: 1 })).designs);

import { call, callLater, log, on, parse, post, showPicture } from "./page.js";
import { mark, showProgress, tile } from "./parts.js";

const tasksAtOnce = 3;
const previewDelay = 120; // a pointer that only passes over a tile shows nothing
const pictureArea = 400;

// Leaves the current slide with the service: { slideObjKey, structObjKey }. Throws when that fails.
export async function uploadSlide(args = {}) {
    const { result, ...keys } = (await callLater("startTypesetting", args)) ?? {};
    if (result !== 1)
        throw new Error("the slide was not uploaded");
    return keys;
}

export function designsOf(matchResult) {
    return (matchResult?.fetchResults ?? []).flatMap(result => result.group);
}

// One page of a match: { designs, more, result }.
export async function matchDesigns(feature, keys, body = {}) {
    const result = await post(`/proxy/orvik/api/easy/pandov3/match/${feature}`, {
        structObjKey: keys.structObjKey ?? keys.slideObjKey,
        userSlideObjectKey: keys.slideObjKey,
        ...body,
    });
    return { designs: designsOf(result), more: (body.page ?? 1) * result.totalNum < result.count, result };
}

// The name of the state that fits an error of `post`.
export function stateOf(error) {
    return error instanceof TypeError ? "offline" : "failed";
}

export class Offers {
    #list;
    #options;
    #keys = null;
    #size = null;
    #offers = new Map(); // tile -> { design, made, inSight }
    #running = 0;
    #applying = null; // { tile, isSent }
    #previewed = null;
    #previewTimer = 0;
    #sight;

    // All options may be left out:
    //   task(design)            { name, data }: another apply task than "applysmartlayout", more data for it
    //   applyArguments(design)  more arguments for insertOnlineSlideByUrl
    //   cancelSlot              the slot that gives up a download
    //   progress                an element of class "progress"
    //   onPicture(design, tile) a tile has got its picture, and the class "ready"
    //   onDropped(design, error) a tile has gone; error.refused: the slide doesn't fit it, else the service has failed
    //   onSettled()             no tile in sight waits any more; `count` is 0 when the service has refused all
    //   onLastInSight()         time for the next page
    //   onApplying(isApplying)
    //   onApplied(design, tile)
    //   onProblem(what)         "offline": no service; "failed": the design was not applied, the slide is as it was
    constructor(list, options = {}) {
        this.#list = list;
        this.#options = { cancelSlot: "onCancelDownloadTemplate", ...options };
        this.#sight = new IntersectionObserver(entries => this.#see(entries), { root: list, rootMargin: "120px" });
        list.setAttribute("role", "listbox");
        window.offerPreviewed = text => log("preview", parse(text));
        window.addEventListener("blur", () => this.endPreview());
        on("updateDownloadPercent", answer => this.#applying && this.#showProgress(answer.result));
        on("applyTemplateFinished", answer => this.#applying?.isSent && this.#end(answer.result ? "" : "failed"));
        on("downloadTemplateFailed", () => this.#applying?.isSent && this.#end("failed"));
    }

    get count() {
        return this.#offers.size;
    }

    get isApplying() {
        return Boolean(this.#applying);
    }

    get pictureSize() {
        return this.#size;
    }

    // An empty list, whose offers will be made from the slide of these keys. The size is for pages whose page API
    // doesn't know it.
    async begin(keys, size) {
        this.clear();
        this.#keys = keys;
        const sizes = await call("getPreviewImgSize", { imgAreaWidth: pictureArea, imgAreaHeight: pictureArea });
        this.#size = size ?? { width: sizes?.smallWidth || pictureArea, height: sizes?.smallHeight || (pictureArea * 9) / 16 };
        this.#list.style.setProperty("--height", `${(100 * this.#size.height) / this.#size.width}%`);
        this.#list.style.setProperty("--ratio", this.#size.width / this.#size.height);
    }

    // Ends all work, too. Tiles that the page has put into the list itself stay.
    clear() {
        this.cancel();
        this.endPreview();
        for (const made of [...this.#offers.keys()])
            this.#remove(made);
    }

    // Gives the new tiles.
    add(designs) {
        return designs.map(design => {
            const made = tile({ className: "offer" });
            made.setAttribute("aria-label", design.name ?? "");
            made.addEventListener("click", () => this.apply(made));
            made.addEventListener("mouseenter", () => this.#previewSoon(made));
            made.addEventListener("focus", () => made.matches(":focus-visible") && this.#previewSoon(made));
            for (const leaving of ["mouseleave", "blur"])
                made.addEventListener(leaving, () => this.#previewed === made && this.endPreview());
            this.#offers.set(made, { design });
            this.#list.append(made);
            this.#sight.observe(made);
            return made;
        });
    }

    // The tile whose design the slide has now; null for none.
    mark(chosen) {
        mark(this.#list, chosen);
    }

    async apply(chosen) {
        const offer = this.#offers.get(chosen);
        if (!offer || this.#applying)
            return;
        this.endPreview();
        const applying = (this.#applying = { tile: chosen, isSent: false });
        this.#showBusy(chosen, true);
        try {
            const { dl_voucher: dlVoucher } = await this.#compose(offer);
            const { url } = await post("/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy", { dlVoucher });
            if (this.#applying !== applying)
                return;
            applying.isSent = true;
            // With another category the application would build the slide anew, without its effects.
            await call("insertOnlineSlideByUrl", {
                url,
                cat: "custom",
                useSourceFormat: true,
                featureTypes: offer.design.featureTypes,
                ...this.#options.applyArguments?.(offer.design),
            });
        } catch (error) {
            log("apply", error.message);
            if (this.#applying === applying)
                this.#end(stateOf(error));
        }
    }

    // A design that has arrived meanwhile counts as applied.
    async cancel() {
        const applying = this.#applying;
        if (applying?.isSent)
            await call(this.#options.cancelSlot);
        if (applying && this.#applying === applying)
            this.#end("cancelled");
    }

    endPreview() {
        clearTimeout(this.#previewTimer);
        if (this.#previewed)
            call("endPreview");
        this.#previewed = null;
    }

    #remove(made) {
        this.#sight.unobserve(made);
        this.#offers.delete(made);
        made.remove();
    }

    #see(entries) {
        for (const { target, isIntersecting } of entries)
            if (this.#offers.has(target))
                this.#offers.get(target).inSight = isIntersecting;
        this.#goOn();
    }

    #goOn() {
        for (const [made, offer] of this.#offers)
            if (this.#running < tasksAtOnce && offer.inSight && !offer.isAsked)
                this.#fill(made, offer);
        if (this.#running > 0)
            return;
        this.#options.onSettled?.();
        if ([...this.#offers.values()].pop()?.inSight)
            this.#options.onLastInSight?.();
    }

    async #fill(made, offer) {
        offer.isAsked = true;
        ++this.#running;
        try {
            const { small_thumb_url: address } = await this.#compose(offer);
            if (this.#offers.has(made)) {
                showPicture(made.querySelector("img"), address);
                made.classList.add("ready");
                this.#options.onPicture?.(offer.design, made);
            }
        } catch (error) {
            log("offer", error.message);
            if (this.#offers.has(made) && stateOf(error) === "offline") {
                this.#options.onProblem?.("offline");
            } else if (this.#offers.has(made)) {
                this.#remove(made);
                this.#options.onDropped?.(offer.design, error);
            }
        }
        --this.#running;
        this.#goOn();
    }

    // The service puts the slide into the design, once. A failure is not remembered.
    #compose(offer) {
        const { name = "applysmartlayout", data } = this.#options.task?.(offer.design) ?? {};
        offer.made ??= post(`/proxy/orvik/api/service/task/${name}`, {
            task: name,
            data: {
                templateInfo: offer.design,
                userSlideObjectKey: this.#keys.slideObjKey,
                recognizeDataObjectKey: this.#keys.structObjKey,
                smallThumb: this.#size,
                genFile: true,
                genThumb: true,
                ...data,
            },
        }).catch(error => {
            offer.made = null;
            throw error;
        });
        return offer.made;
    }

    #previewSoon(made) {
        if (this.#applying)
            return;
        clearTimeout(this.#previewTimer);
        this.#previewed = made;
        this.#previewTimer = setTimeout(() => this.#preview(made).catch(error => log("preview", error.message)), previewDelay);
    }

    async #preview(made) {
        const offer = this.#offers.get(made);
        const { small_thumb_url: address } = await this.#compose(offer);
        if (this.#previewed !== made)
            return;
        await call("beginPreview", {
            url: address.replace(/\/\d+X\d+\.jpg$/, ""), // the application adds the size that it needs
            hasAnimation: Boolean(offer.design.featureTypes?.includes("carousel")),
            callback: "offerPreviewed",
        });
    }

    #showProgress(percent) {
        if (this.#options.progress)
            showProgress(this.#options.progress, percent);
    }

    #showBusy(chosen, isBusy) {
        this.#list.setAttribute("aria-busy", isBusy);
        chosen.classList.toggle("applying", isBusy);
        this.#showProgress(isBusy ? undefined : null);
        this.#options.onApplying?.(isBusy);
    }

    #end(problem) {
        const chosen = this.#applying.tile;
        this.#applying = null;
        this.#showBusy(chosen, false);
        const offer = this.#offers.get(chosen);
        if (!offer || problem === "cancelled")
            return;
        if (problem)
            return this.#options.onProblem?.(problem);
        this.mark(chosen);
        this.#options.onApplied?.(offer.design, chosen);
    }
}
