#pragma once

#include <map>
#include <string>
#include <vector>

#include "Figure.h"
#include "Statement.h"

// Builds one figure, a statement after the other. Each lies above what the earlier ones laid.
class FigureWriter {
 public:
  using Letters = std::map<char, std::vector<FigureCard>>;
  explicit FigureWriter(const Letters& letters) : _letters(letters) {}

  void add(const Statement& statement);
  void addRow(const std::string& row) { _picture.push_back(row); }
  Figure finish();

 private:
  bool transform(const Statement& statement);
  void addCards(const Statement& statement);
  void addStroke(const Statement& statement);
  void addWord(const std::string& text);
  void addCard(FigureCard card, const Statement& style);
  void endPicture();
  void fitBoard();
  void giveValues();

  const Letters& _letters;
  Figure _figure;
  double _layer = 0;
  std::vector<std::string> _picture, _values;
  Statement _pictureStyle;
  std::vector<Statement> _hazards;
  bool _isLoose = false;
  int _fullCount = 0;
};
