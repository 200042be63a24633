using Engine.Content;

namespace Core.Gameplay;

/// <summary>Every kind of toy, table and machine with the level on which it first comes.</summary>
public sealed class ObstacleTutorialConfig : DataAsset
{
    /// <summary>Tables and machines.</summary>
    [Authored] List<Entry> m_entries = [];

    Entry[]? m_all;

    /// <summary>Of those that first come on the same level, the earlier one is introduced.</summary>
    public IReadOnlyList<Entry> Entries => m_all ??= [.. ToyKind.All.Select(static kind => kind.Introduction), .. m_entries];

    /// <summary>The last level whose new toy the success popup counts towards; -1 if there is none.</summary>
    public int LastUnlockLevel => Entries.Max(static entry => (int?)(entry.HideFromUnlockProgress ? -1 : entry.Level)) ?? -1;

    public sealed class Entry
    {
        /// <summary>A <see cref="TutorialSubject"/>, or the name of a <see cref="ToyKind"/>. It is part of a saved key.</summary>
        [Authored] public string Subject { get; set; } = "";

        [Authored] public int Level { get; set; }

        [Authored] public TemplateReference? Icon { get; set; }

        /// <summary>For the bar towards the next new toy; <see cref="Icon"/> unless set.</summary>
        [Authored] public TemplateReference? ProgressIcon { get; set; }

        /// <summary>Behind the icon; the popup's own unless set.</summary>
        [Authored] public TemplateReference? Effect { get; set; }

        [Authored] public TemplateReference? ProgressEffect { get; set; }

        [Authored] public string TitleKey { get; set; } = "";

        [Authored] public string BodyKey { get; set; } = "";

        [Authored] public bool HideFromUnlockProgress { get; set; }

        /// <summary>No popup on <see cref="Level"/> itself.</summary>
        [Authored] public bool SkipDebutPopup { get; set; }

        /// <summary>No popup on later levels for players who missed the first.</summary>
        [Authored] public bool SkipCatchUpPopup { get; set; }

        public bool MayShowOn(int level) => level >= Level && !(level == Level ? SkipDebutPopup : SkipCatchUpPopup);
    }
}
