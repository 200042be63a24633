namespace Engine.UI.Painting;

/// <summary>A column or row of a stretched or repeated sprite: where it lies, and which part of the texture it shows.</summary>
readonly record struct Slice(float From, float To, float TextureFrom, float TextureTo)
{
    public float TextureAt(float place) => TextureFrom + (TextureTo - TextureFrom) * (place - From) / (To - From);
}
