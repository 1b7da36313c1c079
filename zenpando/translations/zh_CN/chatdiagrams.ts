<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>AITextToSmartArtFunc</name>
    <message>
        <source>Converted to side-by-side diagram for you</source>
        <translation>已为您转换为并列图示</translation>
    </message>
    <message>
        <source>parallel</source>
        <translation>并列</translation>
    </message>
    <message>
        <source>Converted to a step-by-step diagram for you</source>
        <translation>已为您转换为步骤图示</translation>
    </message>
    <message>
        <source>step</source>
        <translation>步骤</translation>
    </message>
    <message>
        <source>Converted to a circular structure diagram for you</source>
        <translation>已为您转换为循环图示</translation>
    </message>
    <message>
        <source>circulation</source>
        <translation>循环</translation>
    </message>
    <message>
        <source>Has been converted to a pyramid structure diagram for you</source>
        <translation>已为您转换为金字塔图示</translation>
    </message>
    <message>
        <source>pyramid</source>
        <translation>金字塔</translation>
    </message>
    <message>
        <source>It has been converted into a total score structure diagram for you</source>
        <translation>已为您转换为总分式图示</translation>
    </message>
    <message>
        <source>distribution</source>
        <translation>总分式</translation>
    </message>
    <message>
        <source>Converted to a contrast structure diagram for you</source>
        <translation>已为您转换为对比图示</translation>
    </message>
    <message>
        <source>Converted to a hierarchy diagram for you</source>
        <translation>已为您转换为层次图示</translation>
    </message>
    <message>
        <source>hierarchy</source>
        <translation>层次</translation>
    </message>
    <message>
        <source>The following are more recommended icon types, you can choose by yourself:</source>
        <translation>以下是更多推荐样式，您可以自行选择：</translation>
    </message>
    <message>
        <source>Network exception, </source>
        <translation>网络异常，请稍后重试。</translation>
    </message>
    <message>
        <source>There is currently no selection, please select the text box first.</source>
        <translation>当前没有选中内容，请先选中文本框。</translation>
    </message>
    <message>
        <source>Conversion failed, text not recognized.</source>
        <translation>转换失败，未识别到文本。</translation>
    </message>
    <message>
        <source>Network exception, download failed, </source>
        <translation>网络异常，下载失败，请重试。</translation>
    </message>
    <message>
        <source>Parsing data failed, </source>
        <translation>解析数据失败，请重试。</translation>
    </message>
    <message>
        <source>Failed to apply data, </source>
        <translation>图示应用失败，您的文本保持原样，请重试。</translation>
    </message>
    <message>
        <source>Selection is not recognized, currently only single text boxes can be transformed.</source>
        <translation>无法识别所选内容，目前仅支持转换单个文本框。</translation>
    </message>
    <message>
        <source>sorry, not conform to the requirements of the current content, conversion failure.</source>
        <translation>抱歉，没有符合当前内容的图示，转换失败。</translation>
    </message>
    <message>
        <source>Failed to obtain document data or you have operated the software function area</source>
        <translation>获取文档数据失败，或您已操作了软件功能区。</translation>
    </message>
    <message>
        <source>Replacement failed</source>
        <translation>替换失败</translation>
    </message>
</context>
<context>
    <name>TextToSmartArtFunc</name>
    <message>
        <source>Converted to icon for you.</source>
        <translation>已为您转换为图示。</translation>
    </message>
    <message>
        <source>The following are more recommended icon types, you can choose by yourself:</source>
        <translation>以下是更多推荐样式，您可以自行选择：</translation>
    </message>
</context>
</TS>
