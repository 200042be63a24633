using System.Numerics;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>A 2D skeletal figure made of sprites, with named animations. Authored as a file under content/.</summary>
public sealed class Skeleton : DataAsset, ISelfCheck
{
    [Authored] internal List<Bone> Bones { get; private set; } = [];

    /// <summary>From back to front.</summary>
    [Authored] internal List<Slot> Slots { get; private set; } = [];

    /// <summary>
    /// Their tracks move bones from where they rest ("position" and "rotation" add up, "scale" multiplies), and set a slot's
    /// "color" and "sprite" or shift it by "order" places to the front.
    /// </summary>
    [Authored] internal Dictionary<string, AnimationClip> Animations { get; private set; } = [];

    public override void OnLoaded()
    {
        foreach (var (name, clip) in Animations) clip.Name = name;
    }

    internal int FindBone(string name) => Bones.FindIndex(b => b.Name == name);

    internal static Matrix3x2 Place(Vector2 position, float degrees, Vector2 scale)
    {
        var place = Matrix3x2.CreateScale(scale) * Matrix3x2.CreateRotation(degrees * Angles.ToRadians);
        place.Translation = position;
        return place;
    }

    void ISelfCheck.FindMistakes(Action<string> report)
    {
        for (int i = 0; i < Bones.Count; i++)
        {
            int parent = FindBone(Bones[i].Parent);
            if (Bones[i].Parent.Length > 0 && (parent < 0 || parent >= i))
                report($"The bone {Bones[i].Name} hangs on \"{Bones[i].Parent}\", which is no bone before it.");
        }

        foreach (var slot in Slots)
        {
            if (FindBone(slot.BoneName) < 0) report($"The slot {slot.Name} hangs on \"{slot.BoneName}\", which is no bone.");
        }

        _ = new Pose(Animations.Values, new PosedSkeleton(this), report);
    }
}
