namespace Engine.UI.Painting;

/// <summary>A graphic on a sheet, with the indices of its canvas group and its clip; 0 is none.</summary>
readonly record struct SheetEntry(Graphic Graphic, int Group, int Clip);
