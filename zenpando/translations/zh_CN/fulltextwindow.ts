<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxBeautifyFullCommonDialog</name>
    <message>
        <source>Complete Beautify</source>
        <translation>完成美化</translation>
    </message>
    <message>
        <source>SaveAs</source>
        <translation>另存为</translation>
    </message>
    <message>
        <source>Abort</source>
        <translation>退出</translation>
    </message>
    <message>
        <source>Prompt</source>
        <translation>提示</translation>
    </message>
    <message>
        <source>There is no space left, please retry after cleaning the disk</source>
        <translation>磁盘空间不足，请清理后重试</translation>
    </message>
    <message>
        <source>Knowned</source>
        <translation>知道了</translation>
    </message>
    <message>
        <source>Apply beautification?</source>
        <translation>是否应用美化效果？</translation>
    </message>
    <message>
        <source>The beautification has not been completed, apply?</source>
        <translation>美化尚未应用到文档，是否应用？</translation>
    </message>
    <message>
        <source>Apply and Quit</source>
        <translation>应用并退出</translation>
    </message>
    <message>
        <source>Quit</source>
        <translation>直接退出</translation>
    </message>
    <message>
        <source>Feedback</source>
        <translation>反馈</translation>
    </message>
    <message>
        <source>Current document is readonly, please click 'SaveAs'</source>
        <translation>当前文档为只读，请点击“另存为”</translation>
    </message>
</context>
<context>
    <name>KxBeautifyFullCommonWebWidget</name>
    <message>
        <source>Network Error</source>
        <translation>网络异常</translation>
    </message>
    <message>
        <source>Retry</source>
        <translation>重试</translation>
    </message>
    <message>
        <source>Back</source>
        <translation>返回</translation>
    </message>
    <message>
        <source>please click [abort], to perform other operation</source>
        <translation>请先点击“退出”，再进行其他操作</translation>
    </message>
</context>
<context>
    <name>KxBeautifyFullTextDialog</name>
    <message>
        <source>Beautify Document</source>
        <translation>全文美化</translation>
    </message>
</context>
<context>
    <name>KFullTextBeautifyCommandList</name>
    <message>
        <source>Skin</source>
        <translation>换肤</translation>
    </message>
    <message>
        <source>Layout</source>
        <translation>排版</translation>
    </message>
    <message>
        <source>Skin change, the full text style unity.</source>
        <translation>一键换肤，全文风格统一</translation>
    </message>
</context>
<context>
    <name>zenpando_translate</name>
    <message>
        <source>full beautify</source>
        <comment>ZenPando_FullBeautify</comment>
        <translation>全文美化</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>Change Skin</source>
        <translation>全文换肤</translation>
    </message>
</context>
</TS>
