namespace Core.Gameplay;

/// <summary>What is introduced besides the kinds of toys. The names are part of saved keys.</summary>
public enum TutorialSubject
{
    None = 0,
    TableRotating = 15,
    TableMovingHorizontal = 16,
    Propeller = 17,
    TableMovingVertical = 18,
    Hammer = 19,
    MultiStage = 22,
    Rope = 24,
    WreckingBall = 25,
}
