namespace Dravon;

public sealed partial class ObjectPoolManager
{
    /// <summary>The instances of one template, idle and in use.</summary>
    public sealed class ObjectPool
    {
        public delegate void InterfaceDelegate(IPoolRecycleable component);

        readonly List<PoolObject> pooledObjects = [];
        int poolCapacity;
        bool raisePoolEvents;
        int numPoolObjects;
        Func<SceneObject?>? instantiateDelegate;

        internal ObjectPool(SceneObject prefab)
        {
            PrefabObject = prefab;
            DebugName = prefab.Name;
            Init(prefab.Get<PoolObject>());
        }

        public SceneObject PrefabObject { get; }

        public string DebugName { get; }

        /// <summary>Where the idle instances wait.</summary>
        public PartitionID WarmUpPartition { get; set; } = PartitionID.WarmUpPool;

        public bool PreWarmed { get; set; }

        public int NumPreWarmed { get; private set; }

        public int BusyCount { get; private set; }

        public int BusyCountMax { get; private set; }

        public bool IsBusy => BusyCount > 0;

        /// <summary>Calls every listening component of an object and of all below it, active or not.</summary>
        public static void InvokeInterface(SceneObject go, InterfaceDelegate notice)
        {
            using var components = new Scratch<IPoolRecycleable>();
            go.AllBelow(components.List);
            foreach (var component in components.List)
                notice(component);
        }

        public IReadOnlyList<PoolObject> PoolInstances() => pooledObjects;

        /// <summary>New instances come from the factory instead of being copied.</summary>
        public void SetInstantiateDelegate(Func<SceneObject?>? factory) => instantiateDelegate = factory;

        /// <param name="warmupPool">Only prepares an instance: it is not moved, activated or counted as in use.</param>
        public SceneObject? Instantiate(
            Vector3 position, Quaternion rotation, Transform? parent, bool warmupPool, bool instantiateDisabled)
        {
            var instance = FindOrMakeIdle();
            if (instance == null)
                return null;

            var go = instance.Host;
            instance.IsAvailable = false;
            if (warmupPool)
            {
                NumPreWarmed++;
                InvokeInterface(go, static component => component.PoolObject_Warmup());
                return go;
            }

            // Counted before any hook runs, since a hook may give the instance back at once.
            instance.IsBusy = true;
            BusyCountMax = Math.Max(BusyCountMax, ++BusyCount);

            go.Transform.LocalPosition = position;
            go.Transform.LocalRotation = rotation;
            if (parent != null)
                go.Transform.SetParent(parent);
            if (!instantiateDisabled)
                go.Active = true;
            if (raisePoolEvents)
                InvokeInterface(go, static component => component.PoolObject_Start());
            return go;
        }

        public SceneObject? InstantiateNewObject() =>
            instantiateDelegate != null ? instantiateDelegate() : Helper.InstantiateDisabled(PrefabObject);

        /// <returns>Null if the object cannot be tracked, for want of a <see cref="PoolObject"/>.</returns>
        public PoolObject? AddToPool(SceneObject go)
        {
            go.Name += go.Id;
            SceneManager.AddToPartition(go, WarmUpPartition);

            var instance = go.Get<PoolObject>();
            if (instance == null)
                return null;

            instance.ObjectPool = this;
            instance.PoolID = numPoolObjects++;
            instance.IsAvailable = true;
            pooledObjects.Add(instance);
            return instance;
        }

        /// <summary>Gives an instance back. One that is idle already stays as it is.</summary>
        public void Destroy(SceneObject go, Transform? newParent = null)
        {
            var instance = go.Get<PoolObject>();
            if (instance == null || instance.IsAvailable)
                return;

            go.Active = false;
            if (instance.IsAvailable)
                return; // it has given itself back as it was switched off

            instance.IsAvailable = true;
            Uncount(instance);
            if (raisePoolEvents)
                InvokeInterface(go, static component => component.PoolObject_OnDestroy());

            if (newParent != null)
                go.Transform.SetParent(newParent);
            else
                SceneManager.AddToPartition(go, WarmUpPartition);
        }

        public void InstanceDestroyed(PoolObject instance)
        {
            Uncount(instance);
            pooledObjects.Remove(instance);
        }

        /// <summary>Cuts the instances loose: from now on they cannot be given back.</summary>
        public void Release()
        {
            foreach (var instance in pooledObjects)
                instance.OnPoolDestroyed();
        }

        public void DestroyInstances()
        {
            foreach (var instance in pooledObjects)
            {
                Uncount(instance);
                EngineObject.Destroy(instance.Host);
            }

            pooledObjects.Clear();
        }

        void Init(PoolObject? settings)
        {
            if (settings == null)
            {
                Log.Error($"{DebugName} cannot be pooled: it has no PoolObject.");
                return;
            }

            poolCapacity = settings.MaxInstances;
            raisePoolEvents = settings.RaisePoolEvents;
        }

        PoolObject? FindOrMakeIdle()
        {
            for (var i = 0; i < pooledObjects.Count; i++)
            {
                // An instance that was never active is destroyed without a notice.
                var instance = pooledObjects[i];
                if (instance == null)
                {
                    Uncount(instance!);
                    pooledObjects.RemoveAt(i--);
                }
                else if (instance.IsAvailable)
                {
                    return instance;
                }
            }

            var made = pooledObjects.Count < poolCapacity ? InstantiateNewObject() : null;
            return made == null ? null : AddToPool(made);
        }

        void Uncount(PoolObject instance)
        {
            if (instance.IsBusy)
                BusyCount--;
            instance.IsBusy = false;
        }
    }
}
