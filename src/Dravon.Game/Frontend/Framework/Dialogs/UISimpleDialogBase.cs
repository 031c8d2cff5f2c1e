namespace Dravon;

/// <summary>A dialog of the home island that is made from a template when it is first needed.</summary>
public abstract class UISimpleDialogBase : Script
{
    /// <summary>The copy goes when the front end does.</summary>
    public static SceneObject InstantiateDialog(SceneObject template) =>
        template.Copy(MenuController.CachedInstance.Alive?.Host);

    public static void OnExitUI()
    {
        foreach (var dialog in SceneObject.All<UISimpleDialogBase>(inactive: false))
            dialog.Host.Active = false;
    }
}
