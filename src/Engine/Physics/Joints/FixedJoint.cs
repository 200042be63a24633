namespace Engine.Physics;

/// <summary>Holds the two bodies together as they stand when the joint begins to hold.</summary>
public sealed class FixedJoint : Joint;
