namespace Dravon.Engine;

public sealed partial class SceneObject
{
    const string CopySuffix = "(Clone)";

    /// <summary>Copies the whole tree, keeping its local placement. The copy's hooks run inside the call.</summary>
    public SceneObject Copy(SceneObject? parent = null) => Enter(CopyAsTemplate(Name + CopySuffix), parent);

    /// <summary>Copies the whole tree to a place in the world.</summary>
    public SceneObject Copy(Vector3 position, Quaternion rotation, SceneObject? parent = null)
    {
        var copy = CopyAsTemplate(Name + CopySuffix);
        copy.Transform.LocalPosition = parent == null ? position : parent.Transform.ToLocal(position);
        copy.Transform.LocalRotation = parent == null
            ? rotation
            : Quaternion.Conjugate(parent.Transform.Rotation) * rotation;
        return Enter(copy, parent);
    }

    /// <summary>Makes a switched-off copy. No hook runs until the caller activates it.</summary>
    public SceneObject CopyInactive()
    {
        var copy = CopyAsTemplate(Name + CopySuffix);
        copy.active = false;
        return Enter(copy, null);
    }

    /// <summary>Copies the whole tree into one that belongs to no scene.</summary>
    internal SceneObject CopyAsTemplate(string name)
    {
        var copier = Copier.Borrow();
        var copy = CopyNodes(null, copier);
        copy.Name = name;
        copier.CopyPairs();
        copier.GiveBack();
        return copy;
    }

    static SceneObject Enter(SceneObject copy, SceneObject? parent)
    {
        if (parent == null)
            Scene.Main.AddRoot(copy);
        else
            copy.Transform.Attach(parent.Transform);

        if (parent == null || !parent.IsTemplate)
            BringToLife([copy]);
        parent.Alive?.TellChildrenChanged();
        return copy;
    }

    SceneObject CopyNodes(SceneObject? parent, Copier copier)
    {
        var copy = new SceneObject(Name, parent) { active = active, Layer = Layer, Tag = Tag, IsStatic = IsStatic };
        copy.Transform.SetLocal(Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale);
        copier.Map(this, copy);
        copier.Map(Transform, copy.Transform);
        foreach (var component in components)
        {
            if (!component.Doomed)
                copier.Pair(component, copy.Add(component.GetType()));
        }

        for (var i = 0; i < Transform.ChildCount; i++)
        {
            if (!Transform.Child(i).Host.Doomed)
                Transform.Child(i).Host.CopyNodes(copy, copier);
        }

        return copy;
    }
}
