namespace Engine.Dynamics;

public enum Axis
{
    X,
    Y,
    Z,
}
