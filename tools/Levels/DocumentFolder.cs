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
        var documents = levels.ToDictionary(static level => level, static level => Serialize(level.Data));
        var first = levels.FindAll(static level => level.Replaces == 0);
        Write("beach", first.Select(level => documents[level]));
        Write("encore", first.Skip(TeachingLevels)
            .Select(level => documents[levels.Find(other => other.Replaces == level.Number) ?? level]));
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
