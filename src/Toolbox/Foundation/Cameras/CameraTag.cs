using Engine.Drawing;

namespace Foundation.Cameras;

/// <summary>Makes a camera known by name to code that has no reference to its scene.</summary>
public sealed class CameraTag : Component
{
    public const string Main = "Main";

    static readonly Dictionary<string, CameraTag> s_cameraTags = new(StringComparer.Ordinal);

    public static CameraTag? MainCamera => Get(Main, search: false);

    /// <summary>The one on the same object if none is named.</summary>
    [Authored] public Camera? Camera { get; set; }

    [Authored] public List<string> Tags { get; set; } = [Main];

    public static implicit operator Camera?(CameraTag? tag) => tag != null ? tag.Camera : null;

    /// <param name="cameraId">Upper and lower case differ.</param>
    /// <param name="search">Look through the scenes, too, for cameras that have never been switched on.</param>
    public static CameraTag? Get(string cameraId, bool search)
    {
        var known = Find(cameraId);
        if (known != null || !search) return known;
        foreach (var tag in Scenes.FindComponents<CameraTag>(includeInactive: true))
        {
            tag.FindCamera();
            foreach (string name in tag.Tags)
            {
                if (Find(name) == null) s_cameraTags[name] = tag;
            }
        }

        return Find(cameraId);
    }

    public override void OnCreate()
    {
        FindCamera();
        foreach (string name in Tags) Register(name);
    }

    void FindCamera()
    {
        if (Camera == null) Camera = Owner.Get<Camera>();
    }

    void Register(string name)
    {
        var registered = Find(name);
        if (registered == null) s_cameraTags[name] = this;
        else if (registered != this)
        {
            Log.Error($"CameraTag {name} already exists. Existing gameObject: {registered.Owner.Name}. "
                + $"This: {Owner.Name}. Equal: False", this);
        }
    }

    /// <summary>A camera destroyed with its scene frees its name for the next one.</summary>
    static CameraTag? Find(string name) => s_cameraTags.TryGetValue(name, out var tag) && tag != null ? tag : null;
}
