/*
 * Names the coordinate axis along which a capsule's height can run.
 */
namespace Engine.Physics;

public enum Axis
{
    X,
    Y,
    Z,
}
