// A stereo sound in the making.
#pragma once

#include <string>
#include <vector>

namespace sounds {

constexpr int kRate = 44100;

class Wave {
public:
    // In a round one, whatever rings on past the end comes in again at the start: it loops without a seam.
    explicit Wave(double seconds, bool isRound = false);

    std::size_t Size() const { return left.size(); }
    // Pan reaches from -1, left, to 1, right.
    void Add(std::size_t at, float value, float pan);

    void AddRoom(float share, float seconds);  // the sound's echo in a small wooden room
    void Trim();                               // the silence behind it, with a soft end
    void Scale(float factor);
    float Peak() const;
    float LoudestMoment() const;  // of 0.2 seconds, in decibels below full, weighted as ears hear
    float Loudness() const;       // of the whole, without its quiet moments
    void Save(const std::string& wavFile) const;

    std::vector<float> left, right;

private:
    std::vector<float> Energies(int length) const;  // of overlapping moments
    bool _isRound;
};

}  // namespace sounds
