#pragma once

#include <string>

#include "ui/framework/screens/base_screen.h"

namespace zr::schema {
struct League;
}

namespace zr {

class Button;
class Image;
class Label;

// After a change of leagues: the old one makes way for the new one.
class LeaguePromotionScreen : public SimpleScreen<LeaguePromotionScreen> {
 public:
  struct LeagueView {
    Ref<Image> leagueIcon;
    Ref<Label> leagueLabel, cupLabel;

    static void Describe(FieldTable& table);
  };

  // Does nothing unless the league screen is on top. Both leagues have to be in the configuration.
  static void Open(bool isPromotion, const std::string& leagueId, const std::string& prevLeagueId);

  void Repaint(bool isPromotion, const std::string& leagueId, const std::string& prevLeagueId);
  void RepaintLeagueView(const LeagueView& view, const schema::League& league) const;
  Routine PlayAnimation(float delaySeconds);
  void Skip();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // The animator's states.
  static constexpr const char *LeagueUpHash = "LeaguePromotionScreen_ToLeft",
                              *LeagueDownHash = "LeaguePromotionScreen_ToRight";

  // --- settings ---
  Ref<Label> _titleLabel;
  Ref<Button> _btnContinue, _btnSkip;
  Ref<Animator> _animator;
  LeagueView _leagueView1, _leagueView2;  // the previous league and the new one
  std::string _leaguePromotion = "Promoted!", _leagueDemotion = "Moved down";
  std::string _ratingFormat = "{0}";
  float _animationDelay = 0.8f;  // seconds

  // --- state ---
  const char* _animHash = LeagueUpHash;
  Routine _animation;
};

}  // namespace zr
