namespace Core.Gameplay;

/// <summary>What carries a stage.</summary>
public enum VehicleKind
{
    Wagon = 0,
    Boat = 1,
}
