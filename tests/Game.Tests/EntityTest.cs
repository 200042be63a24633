using System.Text.Json.Nodes;
using Core.Gameplay;
using Engine.Content;
using Engine.Loop;

namespace Game.Tests;

/// <summary>Base of tests that place the game's own entities into an empty scene.</summary>
public abstract class EntityTest : GameTest
{
    /// <summary>Places an entity as a level does: it is activated after its transform and custom data are set.</summary>
    /// <param name="custom">The custom data of the level's record.</param>
    protected static T Place<T>(string custom = "{}", SceneObject? parent = null, string? name = null) where T : Entity
    {
        var template = Assets.Load<SceneObject>("entities/" + (name ?? typeof(T).Name));
        template.SetActive(false);
        var entity = template.Clone(parent).Get<T>()!;
        entity.ReadCustomData((JsonObject)JsonNode.Parse(custom)!);
        entity.Owner.SetActive(true);
        return entity;
    }

    /// <summary>One physics step a frame.</summary>
    protected static void RunSteps(double seconds) => RunFrames((int)Math.Round(seconds / Time.PhysicsStep), Time.PhysicsStep);

    protected static JsonObject Write(Entity entity)
    {
        var data = new JsonObject();
        entity.WriteCustomData(data);
        return data;
    }
}
