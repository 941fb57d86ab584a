/*
 * Collects a figure step by step: add and addRow take its lines in order, and finish hands the
 * figure over once. Rows, values and hazards wait in fields until they can be applied.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "Figure.h"
#include "Statement.h"

// Builds one figure, a statement after the other. Each lies above what the earlier ones laid.
class FigureWriter {
 public:
  using Motifs = std::map<std::string, std::vector<FigureCard>>;
  struct Row {
    std::string letters;
    bool isFront;
  };

  explicit FigureWriter(const Motifs& motifs) : _motifs(motifs) {}

  void add(const Statement& statement);
  void addRow(const std::string& letters, bool isFront) { _picture.push_back({letters, isFront}); }
  Figure finish();

 private:
  bool transform(const Statement& statement);
  void addCards(const Statement& statement);
  void addLine(const Statement& statement);
  void addFan(const Statement& statement);
  void addMotif(const Statement& statement);
  void addCard(FigureCard card, const Statement& style);
  void endPicture();
  void giveValues();

  // Not owned: the map must outlive the writer.
  const Motifs& _motifs;
  Figure _figure;
  // Base height of the current statement's cards; it only grows.
  double _layer = 0;
  std::vector<Row> _picture;
  std::vector<std::string> _values;
  // From the latest `rows`, cleared once its picture is laid.
  Statement _pictureStyle;
  std::vector<Statement> _hazards;
};
