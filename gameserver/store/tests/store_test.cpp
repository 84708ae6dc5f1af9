/*
 * Tests the store's classes directly on an SQLite file, with no server around them. The fixture
 * gives each test a temporary folder of its own, and a database there that Migrate has brought up
 * to date. Accounts come first in the tests, because scores, replies, friends and mails belong to
 * one. Several tests write more than the store will hold and look at what is left, and the last
 * one makes the system refuse writes.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <thread>

#include "gameserver/store/accounts.h"
#include "gameserver/store/checkpointer.h"
#include "gameserver/store/friendships.h"
#include "gameserver/store/leaderboards.h"
#include "gameserver/store/mailbox.h"
#include "gameserver/store/migrations.h"
#include "gameserver/store/replies.h"
#include "testing/log_watcher.h"
#include "testing/temporary_folder.h"

namespace zr {
namespace {

class StoreTest : public testing::Test {
 protected:
  StoreTest() { Migrate(database); }

  // The order of these members matters: the path needs the folder, and the database needs the
  // path. They go in reverse, so the database is closed before its folder is.
  LogWatcher log;
  TemporaryFolder folder;
  const std::string file = folder.Path() / "accounts.sqlite";
  Database database{file};
  Accounts accounts{database};
};

TEST_F(StoreTest, PlacesFollowEveryChange) {
  Leaderboards boards(database);
  const std::string first = accounts.Create(), second = accounts.Create(), third = accounts.Create();
  boards.SetScore("cup", first, 10);
  boards.SetScore("cup", second, 20);
  boards.SetScore("cup", third, 20);
  EXPECT_EQ(boards.PlaceOn("cup", second).place, 1);
  // Equal scores share the better place: with 20, 20 and 10 the places are 1, 1 and 3, so nobody
  // is second.
  EXPECT_EQ(boards.PlaceOn("cup", first).place, 3);
  boards.SetScore("cup", first, 30);
  EXPECT_EQ(boards.PlaceOn("cup", second).place, 2);
  accounts.Erase(first);
  EXPECT_EQ(boards.PlaceOn("cup", second).place, 1);
  EXPECT_EQ(boards.PlaceOn("cup", second).players, 2);
  // An account without a score has place 0, which is no place on the board.
  EXPECT_EQ(boards.PlaceOn("cup", accounts.Create()).place, 0);

  // Negative and far apart, like the times of a championship.
  const std::vector<int64_t> times{-200'000, -61'001, -61'000, -60'999, 0, 3};
  for (const int64_t time : times) boards.SetScore("times", accounts.Create(), time);
  boards.SetScore("times", second, -61'000);
  // Higher is better here too. 3, 0 and -60,999 are ahead, and the other -61,000 shares the place,
  // which makes it 4.
  EXPECT_EQ(boards.PlaceOn("times", second).place, 4);
}

TEST_F(StoreTest, TheUpdateThatTellsDevicesApartKeepsRepliesAndPlaces) {
  const std::string account = accounts.Create(), device = Sha256(accounts.AddSecret(account));
  Leaderboards(database).SetScore("cup", account, 10);
  // Takes the tables back to version 5, where a reply belonged to an account and not to a device.
  // The version number makes the Migrate below carry out the later steps again.
  database.Execute(R"(
    DROP TABLE replies;
    CREATE TABLE replies (
      account BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE, request BLOB NOT NULL, reply BLOB NOT NULL,
      PRIMARY KEY (account, request));
    CREATE INDEX replies_of ON replies (account);
    DROP TRIGGER score_counts_added;
    DROP TRIGGER score_counts_changed;
    DROP TABLE score_sums;
    DROP INDEX by_collector_level;
    DROP TABLE seasons;
    CREATE INDEX by_collector_points ON standings (collector_points);
    PRAGMA user_version = 5;
  )");
  database.Run("INSERT INTO replies VALUES (?, ?, ?)", account, Sha256("buy"), "bought");
  Migrate(database);
  EXPECT_EQ(Replies(database).Find(device, "buy").value().reply, "bought");
  EXPECT_EQ(Leaderboards(database).PlaceOn("cup", account).players, 1);
}

TEST_F(StoreTest, AFloodOfFriendRequestsLeavesTheNewestAndTheFriends) {
  Friendships friendships(database);
  const std::string victim = accounts.Create(), mate = accounts.Create();
  friendships.Save({victim, mate, true, 0});
  std::string last;
  for (int i = 0; i < Friendships::mostRequests + 20; i++)
    friendships.Save({last = accounts.Create(), victim, false, 0});
  // The one more is the friend, who doesn't count as a request.
  EXPECT_EQ(std::ssize(friendships.Of(victim)), Friendships::mostRequests + 1);
  EXPECT_TRUE(friendships.AreFriends(victim, mate));
  EXPECT_TRUE(friendships.Between(last, victim));
}

TEST_F(StoreTest, AnAccountKeepsOnlyItsLatestSecretsAndTokens) {
  const std::string account = accounts.Create();
  const std::string oldSecret = accounts.AddSecret(account), oldToken = accounts.MakeToken(account, 1);
  std::string secret, token;
  for (int i = 0; i < 100; i++) {
    secret = accounts.AddSecret(account);
    token = accounts.MakeToken(account, 1);
  }
  EXPECT_FALSE(accounts.IsSecret(account, oldSecret));
  EXPECT_TRUE(accounts.IsSecret(account, secret));
  // Both tokens are made and used with the same numbers, so only the hundred newer ones can have
  // ended the old one.
  EXPECT_FALSE(accounts.UseToken(oldToken, 0));
  EXPECT_TRUE(accounts.UseToken(token, 0));
}

TEST_F(StoreTest, AFullMailboxGivesUpItsOldestMail) {
  const std::string account = accounts.Create();
  Mailbox mailbox(database, account, 0);
  for (int i = 0; i < Mailbox::capacity + 2; i++) {
    schema::StoredMail letter{.mail = schema::Mail{.expiresAt = 1}, .grants = {std::to_string(i)}};
    mailbox.Add(letter);
    if (i == 0) mailbox.Read(letter.mail->id);
  }
  const auto removed = mailbox.RemoveOverdue();
  // Two letters are too many, so 0 and 1 go. Letter 0 has been read, and only the unread letter 1
  // comes back with its grants.
  ASSERT_EQ(removed.size(), 1u);
  EXPECT_EQ(removed[0].grants->at(0), "1");
  EXPECT_EQ(std::ssize(mailbox.Latest(INT32_MAX)), Mailbox::capacity);
}

TEST_F(StoreTest, CheckpointsGoOnAfterAFullDisk) {
  database.Run("CREATE TABLE ballast AS SELECT zeroblob(1 << 20)");
  const auto size = std::filesystem::file_size(file);
  // No file may grow, which fails the checkpoint as a full disk does.
  rlimit usual{};
  getrlimit(RLIMIT_FSIZE, &usual);
  // The signal for an exceeded limit would end the process. Ignored, it leaves the write to fail
  // with an error.
  std::signal(SIGXFSZ, SIG_IGN);
  const rlimit full{size, usual.rlim_max};
  // Only the soft limit sinks, so it can be raised again. It has to be in force before the
  // checkpointer starts, or the first checkpoint might succeed.
  setrlimit(RLIMIT_FSIZE, &full);
  Checkpointer checkpointer(file);
  while (!log.Take("Checkpoints fail")) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  setrlimit(RLIMIT_FSIZE, &usual);
  // Waits about ten seconds at most for the ballast to reach the main file.
  for (int tries = 0; std::filesystem::file_size(file) == size && tries < 10'000; tries++)
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_GT(std::filesystem::file_size(file), size);
}

}  // namespace
}  // namespace zr
