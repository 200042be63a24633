using Core.AssetPacks;
using Core.UI;
using Engine.Content;
using Foundation.Sequences;

namespace Core;

/// <summary>Build screens and flows by hand, as the hub's slots and the files of the flows do for the game.</summary>
public static class HubHelpers
{
    extension(UIController hub)
    {
        /// <returns>Null without a template. The popup is inactive.</returns>
        public static SceneObject? InstantiatePopup(SceneObject? template, SceneObject parent)
        {
            if (template == null) return null;
            var popup = template.Clone(parent);
            popup.SetActive(false);
            return popup;
        }

        /// <returns>Null while the template's pack isn't downloaded.</returns>
        public SceneObject? InstantiateLiveOpsCanvas(TemplateReference? reference)
        {
            if (reference is { IsValid: true })
                return CDNAssetService.Instance.InstantiateAssetBlocking(reference, hub.LayerRoot(ScreenLayer.Screens));
            Log.Error(
                "[UIController] A live-ops canvas reference is unassigned or not addressable. Assign it in the main-menu scene.");
            return null;
        }

        /// <summary>Makes the child the only one of the host, if both are there.</summary>
        public static void GraftSingle(Sequence? host, ISequence? child)
        {
            if (host == null || child == null) return;
            host.ClearRuntimeChildren();
            host.AddChildRuntime(child);
        }

        /// <param name="fieldName">For the log.</param>
        public static Sequence? LoadSequence(AssetReference<Sequence>? reference, string fieldName)
        {
            const string Consequence = "its sequence will never run.";
            if (reference is not { IsValid: true })
            {
                Log.Error($"[UIController] {fieldName} is unassigned or not addressable — {Consequence}");
                return null;
            }

            try
            {
                var sequence = Assets.Find<Sequence>(reference.Key);
                if (sequence == null) Log.Error($"[UIController] {fieldName} resolved to null — {Consequence}");
                return sequence;
            }
            catch (Exception exception)
            {
                Log.Exception(
                    new InvalidOperationException($"[UIController] {fieldName} failed to load — {Consequence}", exception));
                return null;
            }
        }

        /// <summary>Ends what <see cref="UIController.DisableEverythingForReset"/> began.</summary>
        public async Promise EnableMainMenuAfterResetAsync()
        {
            hub.ReturnToMainMenu();
            await Promise.Yield();
        }
    }
}
