namespace Engine.Physics;

/// <summary>Holds a point and lets the body turn about it freely.</summary>
public sealed class BallJoint : Joint;
