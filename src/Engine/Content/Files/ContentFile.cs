using System.Xml;
using Engine.Logging;

namespace Engine.Content;

/// <summary>One XML file under content/: its elements, and everything found wrong with it.</summary>
sealed class ContentFile
{
    static readonly XmlReaderSettings s_settings = new()
    {
        IgnoreComments = true,
        IgnoreProcessingInstructions = true,
        DtdProcessing = DtdProcessing.Prohibit,
        XmlResolver = null,
    };

    ContentFile(string path) => Path = path;

    /// <summary>Under content/, with its ending.</summary>
    public string Path { get; }

    /// <summary>Null if the file isn't even XML.</summary>
    public ContentElement? Root { get; private set; }

    /// <summary>Reads a file and reports at once if it is not XML at all.</summary>
    public static ContentFile Read(string path)
    {
        var file = new ContentFile(path);
        try
        {
            using var stream = ContentFiles.Open(path);
            using var reader = XmlReader.Create(stream, s_settings);
            file.Root = ReadElements(reader);
        }
        catch (XmlException e)
        {
            // The message ends with the position, which the report already begins with.
            int place = e.Message.IndexOf(" Line ", StringComparison.Ordinal);
            file.Report(Math.Max(e.LineNumber, 1), place > 0 ? e.Message[..place] : e.Message);
            ContentFiles.OnDamaged?.Invoke(path);
        }

        return file;
    }

    public void Report(Site site, string mistake) => Report(site.Line, $"{site} {mistake}");

    public void Report(int line, string mistake) => EngineLog.Error($"content/{Path}({line}): {mistake}");

    static ContentElement ReadElements(XmlReader reader)
    {
        var place = (IXmlLineInfo)reader;
        var open = new Stack<ContentElement>();
        ContentElement root = null!;
        while (reader.Read())
        {
            switch (reader.NodeType)
            {
                case XmlNodeType.Element:
                    var element = new ContentElement(reader.Name, place.LineNumber);
                    if (open.TryPeek(out var parent)) parent.Children.Add(element);
                    else root = element;
                    bool isEmpty = reader.IsEmptyElement;
                    while (reader.MoveToNextAttribute())
                        element.Attributes.Add(new ContentAttribute(reader.Name, reader.Value, place.LineNumber));
                    if (!isEmpty) open.Push(element);
                    break;
                case XmlNodeType.Text or XmlNodeType.CDATA:
                    open.Peek().Text += reader.Value.Trim();
                    break;
                case XmlNodeType.EndElement:
                    open.Pop();
                    break;
            }
        }

        return root;
    }
}
