using System.Numerics;

namespace Vandor.Engine;

/// <summary>Component of a level that sets the light of its fires.</summary>
public sealed class ApplyLightProbe : Component
{
    const int Numbers = 7;

    /// <summary>Seven numbers for each fire: position (3), reach, red, green and blue.</summary>
    public float[] m_LightProbes = [];
    LightProbe[] _mine = [];

    protected internal override void OnEnabled()
    {
        _mine = new LightProbe[m_LightProbes.Length / Numbers];
        for (var i = 0; i < _mine.Length; i++)
        {
            var probe = m_LightProbes.AsSpan(i * Numbers, Numbers);
            _mine[i] = new(new Vector3(probe), probe[3], new(probe[4], probe[5], probe[6]));
        }
        Environment3D.LightProbes = _mine;
    }

    protected internal override void OnDisabled()
    {
        if (ReferenceEquals(Environment3D.LightProbes, _mine))
            Environment3D.LightProbes = [];
    }
}
