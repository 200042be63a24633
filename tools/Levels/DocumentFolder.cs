using System.Security.Cryptography;
using System.Text;
using Core.Gameplay;
using Engine.Loop;

namespace Levels;

/// <summary>The documents of a collection.</summary>
static class DocumentFolder
{
    const int HashLength = 12;

    /// <summary>Replaces the whole collection.</summary>
    public static void Write(string collection, List<LevelSketch> levels)
    {
        string folder = Path.Combine(App.ContentFolder, "levels", collection);
        Directory.CreateDirectory(folder);
        foreach (string old in Directory.GetFiles(folder, "*.json")) File.Delete(old);
        for (int i = 0; i < levels.Count; i++)
        {
            var data = levels[i].Data;
            byte[] content = Encoding.UTF8.GetBytes(LevelSerializer.Serialize(data));
            data.ContentHash = Convert.ToHexStringLower(SHA256.HashData(content))[..HashLength];
            File.WriteAllText(Path.Combine(folder, $"{i + 1:00000}.json"), LevelSerializer.Serialize(data) + "\n");
        }
    }
}
