namespace Engine.UI.Painting;

/// <summary>A graphic on a sheet, with the numbers of the group that fades it and the clip that cuts it; 0 is none.</summary>
readonly record struct SheetEntry(Graphic Graphic, int Group, int Clip);
