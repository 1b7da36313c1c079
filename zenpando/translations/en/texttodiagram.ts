<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en" sourcelanguage="en">
<context>
    <name>KxMultiTextToDiagramService</name>
    <message>
        <source>analyzing and generating outline...</source>
        <translation>Reading your text…</translation>
    </message>
    <message>
        <source>poor hierarchy of the content, optimizing...</source>
        <translation>Finding the points of your text…</translation>
    </message>
    <message>
        <source>converting to diagram, please wait...</source>
        <translation>Turning it into a diagram…</translation>
    </message>
    <message>
        <source>previewing, please decide whether to apply?</source>
        <translation>This is a preview. Keep the diagram?</translation>
    </message>
    <message>
        <source>convert finished, please check the result</source>
        <translation>Your text is a diagram now</translation>
    </message>
    <message>
        <source>network error, please retry later</source>
        <translation>No connection to the service</translation>
    </message>
    <message>
        <source>please insert content and retry</source>
        <translation>There is no text to convert</translation>
    </message>
    <message>
        <source>exceeded %1 words, please reduce content and retry</source>
        <translation>Over %1 characters. Please select less text</translation>
    </message>
    <message>
        <source>unable to parse the content, please try to revise</source>
        <translation>No separate points found. Please revise the text</translation>
    </message>
    <message>
        <source>analyze failed, please retry</source>
        <translation>The text could not be read</translation>
    </message>
    <message>
        <source>no match resource</source>
        <translation>No diagram fits this text</translation>
    </message>
    <message>
        <source>fetch resource failed, please retry</source>
        <translation>The diagram could not be set on the slide</translation>
    </message>
    <message>
        <source>not support multiple texts yet</source>
        <translation>Please select one text only</translation>
    </message>
    <message>
        <source>Smart Refine</source>
        <translation>Find the points</translation>
    </message>
    <message>
        <source>The current content has no hierarchy, the use of intelligent extraction to optimize the content logic, the effect is better.</source>
        <translation>This text shows no clear points. The assistant can find them, so that the diagram reads better. Your words stay as they are.</translation>
    </message>
    <message>
        <source>Use Origin Text</source>
        <translation>Use the text as it is</translation>
    </message>
</context>
<context>
    <name>zenpando_translate</name>
    <message>
        <source>TextToSmartart</source>
        <translation>Text to Diagram</translation>
    </message>
</context>
</TS>
