using System.Runtime.CompilerServices;

namespace Dravon;

/// <summary>
/// Fills the template slots of the menus when they are first asked for, so that the start reads none of them.
/// </summary>
/// <remarks>
/// <c>PrefabPlotHome</c> is PlotHome.prefab in <see cref="Folder"/>, <c>TemplateDialogInfo</c> DialogInfo.prefab. A
/// scene may name another file instead.
/// </remarks>
public static class UITemplates
{
    public const string Folder = "Assets/Interface/Templates/";

    public static string FileOf(string slot) =>
        Folder + slot[(slot.StartsWith("Template", StringComparison.Ordinal) ? "Template" : "Prefab").Length..];

    internal static SceneObject? Slot(ref SceneObject? template, [CallerMemberName] string slot = "")
    {
        template = template.Alive ?? Packaged.Load<SceneObject>(FileOf(slot));
        if (template == null)
            Log.Error($"{slot}: there is no {FileOf(slot)}.prefab");

        return template;
    }
}
