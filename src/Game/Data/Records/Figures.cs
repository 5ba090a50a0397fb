/*
 * Describes how a figure is shown, with its asset addresses and camera views, and lists the tracks
 * of a music album.
 */
using System.Numerics;

namespace Streetlore;

public sealed class mFigureData : mNewBaseModel<mFigureData>
{
    public string? figureAddress;
    public string? shadowAddress;
    public mFigureData.CameraViewProperties? homeCameraData;
    public mFigureData.CameraViewProperties? detailCameraData;
    public mFigureData.CameraViewProperties? fullFigureCameraData;

    /// <summary>
    /// One camera placement, a position with a rotation; the figure has separate ones for home,
    /// detail and full view.
    /// </summary>
    public sealed class CameraViewProperties : mNewBaseModel<mFigureData.CameraViewProperties>
    {
        public Vector3 camPos;
        public Vector3 camRot;
    }
}

public sealed class MusicData : mRecord<MusicData>
{
    public string? artist;
    public string? album;
    public List<TrackData> songTracks = [];
}

public sealed class TrackData : mRecord<TrackData>
{
    public string? trackName;
    public float trackLength;
    public string? trackPath;
    public string? addressName;
}
