using Driver;
using Engine.Loop;
using Levels;

try
{
    QuietGame.Start();
    bool plays = args.Length > 0 && args[0] == "play";
    if (args.Length > 0 && !plays) throw new SketchException("Usage: Levels [play [COLLECTION [LEVEL...]]]");
    int faults = 0;
    foreach (string sketch in Directory.GetFiles(Path.Combine(App.ContentFolder, "..", "tools", "Levels"), "*.txt"))
    {
        string collection = Path.GetFileNameWithoutExtension(sketch);
        var levels = SketchReader.Read(sketch);
        DocumentFolder.Write(collection, levels);
        var wanted = args.Skip(2).Select(int.Parse).ToArray();
        for (int i = 0; i < levels.Count; i++)
        {
            if ((args.Length > 1 && args[1] != collection) || (wanted.Length > 0 && !wanted.Contains(i + 1))) continue;
            if (!Trial.Run($"{collection} {i + 1} {levels[i].Name}", levels[i].Data, plays)) faults++;
        }
    }

    return faults == 0 ? 0 : 1;
}
catch (SketchException e)
{
    Console.Error.WriteLine(e.Message);
    return 2;
}
