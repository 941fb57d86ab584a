#pragma once

#include <memory>
#include <string>

class Bitmap;
class FilmTrack;
struct SwsContext;

// An MP4 file as the game can show it: bitmaps, read forwards. Any one thread may use it.
class Film {
 public:
  // Pictures come so many px wide. None for a file that has none.
  static std::shared_ptr<Film> open(const std::string& path, int width);

  Film(std::shared_ptr<FilmTrack> track, int width);
  ~Film();
  Film(const Film&) = delete;
  Film& operator=(const Film&) = delete;

  double lengthMs() const { return _lengthMs; }

  struct Still {
    std::shared_ptr<Bitmap> picture;  // none: the film is over, or broken
    double startMs = 0;
    bool isBroken = false;
  };
  // The next picture that begins at this time or later.
  Still next(double earliestMs);

 private:
  std::shared_ptr<FilmTrack> _track;
  const int _width;
  const double _lengthMs;
  SwsContext* _scaler = nullptr;
};
