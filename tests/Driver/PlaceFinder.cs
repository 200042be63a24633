using System.Numerics;
using Engine.Drawing;
using Engine.Objects;
using Engine.UI;

namespace Driver;

/// <summary>Finds objects by name, or by a path such as "ShopPopup/CloseButton", and where they are on the screen.</summary>
static class PlaceFinder
{
    public static Vector2 Find(string name)
    {
        var o = FindActive(name);
        if (o == null) throw new ScriptException($"no active object is named \"{name}\".");
        var rect = Rect.Of(o);
        if (rect != null) return rect.ToScreen(rect.Area.Center);
        var camera = Camera.Main;
        if (camera == null) throw new ScriptException("there is no camera that sees the object.");
        var place = camera.WorldToScreen(o.Position);
        return new Vector2(place.X, place.Y);
    }

    public static SceneObject? FindActive(string name)
    {
        string[] path = name.Split('/', 2);
        foreach (var scene in (Scene[])[.. Scenes.All, Scenes.Lasting])
        {
            foreach (var root in scene.Roots)
            {
                var found = FindActive(root, path[0], path.Length > 1 ? path[1] : null);
                if (found != null) return found;
            }
        }

        return null;
    }

    static SceneObject? FindActive(SceneObject o, string name, string? below)
    {
        if (!o.IsActive) return null;
        if (o.Name == name)
        {
            var target = below == null ? o : o.Find(below);
            if (target != null && target.IsActive) return target;
        }

        foreach (var child in o.Children)
        {
            var found = FindActive(child, name, below);
            if (found != null) return found;
        }

        return null;
    }
}
