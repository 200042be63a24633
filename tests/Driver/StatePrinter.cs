using System.Text.Json;
using System.Text.Json.Serialization;
using Core.Gameplay;
using Engine.Objects;
using Engine.UI;

namespace Driver;

/// <summary>What is open, and how the level stands, as one line of JSON.</summary>
static class StatePrinter
{
    static readonly JsonSerializerOptions s_options = new()
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        Converters = { new JsonStringEnumConverter(JsonNamingPolicy.CamelCase) },
    };

    public static string Describe()
    {
        var scenes = new List<string>();
        foreach (var scene in Scenes.All)
        {
            if (scene.IsLoaded) scenes.Add(scene.Name);
        }

        var screens = new List<string>();
        foreach (var canvas in Scenes.FindComponents<Canvas>()) screens.Add(canvas.Owner.Name);
        return JsonSerializer.Serialize(new { scenes, screens, level = DescribeLevel() }, s_options);
    }

    static object? DescribeLevel()
    {
        var controller = LevelController.Instance;
        if (controller == null || controller.CurrentLevel == null) return null;
        return new
        {
            name = controller.CurrentLevel.Owner.Name,
            state = controller.State,
            moves = controller.MovesRemaining,
            stage = controller.CurrentStage,
            stages = controller.StageCount,
            obstacles = controller.CurrentStageObstaclesLeft,
            obstaclesOfAllStages = controller.LevelObstaclesLeft,
        };
    }
}
