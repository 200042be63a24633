namespace Core.Gameplay;

public class Hammer : Entity;
