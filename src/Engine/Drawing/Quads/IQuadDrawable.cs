namespace Engine.Drawing;

/// <summary>
/// A drawable that draws only through <see cref="DrawContext.Quads"/>, so that consecutive ones can share a draw call.
/// </summary>
public interface IQuadDrawable : ISortedDrawable;
