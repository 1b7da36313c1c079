// Themes and looks by the names that the service gives them.

const chinese = {
    Plain: "简洁", Harbour: "港湾", Terracotta: "陶土", Midnight: "午夜", Grove: "林间", Ink: "水墨", Sunrise: "朝阳",
    Slate: "岩板", Orchid: "兰花", Eclipse: "月影", Vermilion: "朱红", Daybreak: "破晓", Bamboo: "竹韵",
    Lacquer: "漆器", Lagoon: "泻湖", Graphite: "石墨", Carnival: "嘉年华",
};

export const lookName = name => document.documentElement.lang === "zh" ? chinese[name] ?? name : name;
