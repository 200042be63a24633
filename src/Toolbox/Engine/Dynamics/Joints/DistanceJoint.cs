namespace Engine.Dynamics;

/// <summary>A string, a rod or a spring: keeps the distance of two points between a least and a greatest value.</summary>
public sealed class DistanceJoint : Joint
{
    [Authored] public float MinDistance { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public float MaxDistance { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Force per unit of stretch beyond the limits; 0 makes them hard.</summary>
    [Authored] public float Spring { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Force per unit of speed while beyond the limits.</summary>
    [Authored] public float Damper { get; set { if (Set(ref field, value)) NoteChange(); } }

    private protected override void SetUp(ref JointRules rules)
    {
        rules.FollowsLine = true;
        rules.LeastOffset.X = MinDistance;
        rules.MostOffset.X = MaxDistance;
        rules.OffsetSpring = new JointRules.Spring(Spring, Damper);
    }
}
