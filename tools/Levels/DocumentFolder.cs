using System.Security.Cryptography;
using System.Text;
using Core.Gameplay;
using Desktop.Start;

namespace Levels;

/// <summary>The documents under content/levels.</summary>
static class DocumentFolder
{
    const int HashLength = 12;

    /// <summary>
    /// The first levels, which the repeating collection leaves out: a multiple of ten, so that hard levels keep their last digit.
    /// </summary>
    const int TeachingLevels = 20;

    /// <summary>Replaces the main collection and the repeating one that follows it.</summary>
    public static void Write(List<LevelSketch> levels)
    {
        var documents = levels.ConvertAll(static level => Serialize(level.Data));
        Write("beach", documents);
        Write("encore", documents.Skip(TeachingLevels));
    }

    static string Serialize(LevelData data)
    {
        byte[] content = Encoding.UTF8.GetBytes(LevelSerializer.Serialize(data));
        data.ContentHash = Convert.ToHexStringLower(SHA256.HashData(content))[..HashLength];
        return LevelSerializer.Serialize(data) + "\n";
    }

    static void Write(string collection, IEnumerable<string> documents)
    {
        string folder = Path.Combine(Folders.FindContent(), "levels", collection);
        Directory.CreateDirectory(folder);
        foreach (string old in Directory.GetFiles(folder, "*.json")) File.Delete(old);
        foreach (var (index, document) in documents.Index())
            File.WriteAllText(Path.Combine(folder, $"{index + 1:00000}.json"), document);
    }
}
