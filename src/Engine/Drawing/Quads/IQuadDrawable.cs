namespace Engine.Drawing;

/// <summary>Draws nothing but through <see cref="DrawContext.Quads"/>, so that neighbours can share a call.</summary>
public interface IQuadDrawable : ISortedDrawable;
