#pragma once

// The tolerances of the whole system. Lengths are millimetres, angles radians. Point equality, projections and curve
// joints all use the same length, so that what one operation calls equal is equal for the next.
namespace Math {
inline constexpr double LengthEps = 1e-6;
inline constexpr double lengthEpsilon = LengthEps;
inline constexpr double metricRegion = LengthEps;
inline constexpr double metricPrecision = LengthEps;
inline constexpr double metricNear = LengthEps;

// Corners of bodies that are nearer than this are one, and faces that are nearer lie flush. Files round their
// coordinates, so the length tolerance would see gaps and slivers where none are meant.
inline constexpr double bodyPrecision = 1e-3;

inline constexpr double AngleEps = 1e-5;
inline constexpr double angleRegion = AngleEps;

inline constexpr double paramEpsilon = 1e-6;
inline constexpr double paramAccuracy = paramEpsilon;
} // namespace Math

inline constexpr double METRIC_PRECISION = Math::metricPrecision;

// An extent that holds nothing has this as its minimum and the negative as its maximum.
inline constexpr double MB_MAXDOUBLE = 1e300;
