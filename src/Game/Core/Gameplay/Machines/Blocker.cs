namespace Core.Gameplay;

public class Blocker : Entity;
