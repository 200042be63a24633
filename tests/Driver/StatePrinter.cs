using System.Text.Json;
using Engine.Objects;
using Engine.UI;

namespace Driver;

/// <summary>What is open, as one line of JSON.</summary>
static class StatePrinter
{
    public static string Describe()
    {
        var scenes = new List<string>();
        foreach (var scene in Scenes.All)
        {
            if (scene.IsLoaded) scenes.Add(scene.Name);
        }

        var screens = new List<string>();
        foreach (var canvas in Scenes.FindComponents<Canvas>()) screens.Add(canvas.Owner.Name);
        return JsonSerializer.Serialize(new { scenes, screens });
    }
}
