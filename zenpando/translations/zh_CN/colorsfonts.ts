<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="zh_CN" sourcelanguage="en">
<context>
    <name>KxThemeColorsBeautifyCommand</name>
    <message>
        <source>ColorScheme</source>
        <translation>配色</translation>
    </message>
    <message>
        <source>SmartColorScheme</source>
        <translation>为幻灯片更换配色</translation>
    </message>
</context>
<context>
    <name>KxThemeColorsApplyWindow</name>
    <message>
        <source>applying slide, Please wait.</source>
        <translation>正在应用到幻灯片，请稍候…</translation>
    </message>
</context>
<context>
    <name>SchemeController</name>
    <message>
        <source>These slides look as before: they show no theme colors.</source>
        <translation>这些幻灯片没有使用主题颜色，外观保持不变。</translation>
    </message>
    <message>
        <source>Apply Failure</source>
        <translation>应用失败</translation>
    </message>
    <message>
        <source>Apply failure, please retry.</source>
        <translation>应用失败，请重试。</translation>
    </message>
    <message>
        <source>Retry</source>
        <translation>重试</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>取消</translation>
    </message>
</context>
<context>
    <name>KxSelectColorWidget</name>
    <message>
        <source>Select Colors to Generate Color Palette</source>
        <translation>选择颜色生成配色</translation>
    </message>
</context>
<context>
    <name>KxGetPictureColorWidget</name>
    <message>
        <source>Generate Color Palette from Image</source>
        <translation>从图片生成配色</translation>
    </message>
</context>
<context>
    <name>KxSpinWaitingWidget</name>
    <message>
        <source>loading...</source>
        <translation>加载中…</translation>
    </message>
</context>
<context>
    <name>KxPomraProgressDialog</name>
    <message>
        <source>cancel</source>
        <translation>取消</translation>
    </message>
</context>
<context>
    <name>KxUnitedFontProgressDialog</name>
    <message>
        <source>Replacing fonts in document</source>
        <translation>正在更换文档字体</translation>
    </message>
    <message>
        <source>%1% ( %2 Page / %3 Pages )</source>
        <translation>%1%（%2 页 / 共 %3 页）</translation>
    </message>
</context>
<context>
    <name>KxThemeFontsBeautifyController</name>
    <message>
        <source>beautify working, please wait a while...</source>
        <translation>正在更换字体，请稍候…</translation>
    </message>
    <message>
        <source>finished, click to apply</source>
        <translation>预览完成，点击应用</translation>
    </message>
    <message>
        <source>immediate use</source>
        <translation>立即使用</translation>
    </message>
</context>
<context>
    <name>KxPandoUnitedFontGalleryCommand</name>
    <message>
        <source>UnitedFont</source>
        <translation>统一幻灯片字体</translation>
    </message>
</context>
<context>
    <name>QObject</name>
    <message>
        <source>United Font</source>
        <translation>统一字体</translation>
    </message>
</context>
<context>
    <name>picture_data::PictureDataHelper</name>
    <message>
        <source>slide</source>
        <translation>幻灯片 </translation>
    </message>
    <message>
        <source>master</source>
        <translation>母版 </translation>
    </message>
</context>
<context>
    <name>KColorCombobox</name>
    <message>
        <source>Theme Colors</source>
        <translation>主题颜色</translation>
    </message>
    <message>
        <source>Recent Colors</source>
        <translation>最近使用的颜色</translation>
    </message>
    <message>
        <source>Standard Colors</source>
        <translation>标准颜色</translation>
    </message>
    <message>
        <source>&amp;More Color...</source>
        <translation>其他颜色…</translation>
    </message>
    <message>
        <source>Snapper Color(&amp;E)</source>
        <translation>取色器</translation>
    </message>
</context>
<context>
    <name>KxCustomFontPreviewImgWgt</name>
    <message>
        <source>1.this is a content</source>
        <translation>1.这是一段正文内容</translation>
    </message>
    <message>
        <source>2.this is a content</source>
        <translation>2.这是一段正文内容</translation>
    </message>
</context>
<context>
    <name>pando_pandouil</name>
    <message>
        <source>United Font</source>
        <translation>统一字体</translation>
    </message>
    <message>
        <source>Colors</source>
        <translation>配色</translation>
    </message>
</context>
</TS>
