<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxMultiTextToDiagramService</name>
    <message>
        <source>analyzing and generating outline...</source>
        <translation>正在分析内容，生成大纲…</translation>
    </message>
    <message>
        <source>poor hierarchy of the content, optimizing...</source>
        <translation>内容层级不清晰，正在优化…</translation>
    </message>
    <message>
        <source>converting to diagram, please wait...</source>
        <translation>正在转换为图示，请稍候…</translation>
    </message>
    <message>
        <source>previewing, please decide whether to apply?</source>
        <translation>正在预览，是否应用？</translation>
    </message>
    <message>
        <source>convert finished, please check the result</source>
        <translation>转换完成，请查看效果</translation>
    </message>
    <message>
        <source>network error, please retry later</source>
        <translation>网络异常，请稍后重试</translation>
    </message>
    <message>
        <source>please insert content and retry</source>
        <translation>请输入内容后重试</translation>
    </message>
    <message>
        <source>exceeded %1 words, please reduce content and retry</source>
        <translation>超过 %1 字，请减少内容后重试</translation>
    </message>
    <message>
        <source>unable to parse the content, please try to revise</source>
        <translation>无法解析内容，请尝试修改</translation>
    </message>
    <message>
        <source>analyze failed, please retry</source>
        <translation>分析失败，请重试</translation>
    </message>
    <message>
        <source>no match resource</source>
        <translation>没有匹配的图示</translation>
    </message>
    <message>
        <source>fetch resource failed, please retry</source>
        <translation>获取图示失败，请重试</translation>
    </message>
    <message>
        <source>not support multiple texts yet</source>
        <translation>暂不支持多个文本</translation>
    </message>
    <message>
        <source>Smart Refine</source>
        <translation>智能提炼</translation>
    </message>
    <message>
        <source>The current content has no hierarchy, the use of intelligent extraction to optimize the content logic, the effect is better.</source>
        <translation>当前内容没有层级，使用智能提炼优化内容逻辑，效果更佳。</translation>
    </message>
    <message>
        <source>Use Origin Text</source>
        <translation>使用原文</translation>
    </message>
</context>
<context>
    <name>zenpando_translate</name>
    <message>
        <source>TextToSmartart</source>
        <translation>文本转图示</translation>
    </message>
</context>
<context>
    <name>KxSmartDiagramDialog</name>
    <message>
        <source>Diagrams</source>
        <translation>图示</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Convert to Diagram</source>
        <translation>转为图示</translation>
    </message>
    <message>
        <source>Smart Diagram</source>
        <translation>智能图示</translation>
    </message>
    <message>
        <source>Diagram Styles</source>
        <translation>图示样式</translation>
    </message>
    <message>
        <source>Text to Diagram</source>
        <translation>文本转图示</translation>
    </message>
</context>
</TS>
