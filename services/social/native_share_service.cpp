/*
 * Passes a text or a picture to the installed share sheet and shows the player the note that comes
 * back, if there is one. A text's note appears as a toast, a file's as a message box. The local
 * sheet does its work with the clipboard and the data folder.
 */
#include "services/social/native_share_service.h"

#include "foundation/localization/localization.h"
#include "platform/content/storage.h"
#include "platform/core/application.h"
#include "services/upward/ad_screens.h"
#include "services/upward/task_toasts.h"

namespace zr {

std::string ShareSheet::Local::ShareText(const std::string& text) {
  Application::CopyText(text);
  DataFiles::Write("shared.txt", text);  // for systems without a clipboard; players need no path
  return Localize("Copied to the clipboard.");
}

// Earlier pictures are never overwritten. If pictures/a.png exists, the next ones become
// pictures/2_a.png and pictures/3_a.png; the number stands in front so that the extension stays at
// the end.
std::string ShareSheet::Local::ShareFile(const std::string& name, const std::string& bytes) {
  std::string file = "pictures/" + name;
  for (int number = 2; DataFiles::Exists(file); number++) file = Format("pictures/{0}_{1}", number, name);
  if (!DataFiles::Write(file, bytes)) return Localize("The picture could not be saved.");
  return Format(Localize("Saved as {0}"), DataFiles::FullPath(file));
}

void NativeShareService::ShareFile(const std::string& name, const std::string& bytes) {
  const std::string note = Outside<ShareSheet>::Get().ShareFile(name, bytes);
  if (!note.empty()) Upward<AdScreens>::Get().OpenMessageBox(note);
}

void NativeShareService::ShareText(const std::string& text) {
  const std::string note = Outside<ShareSheet>::Get().ShareText(text);
  if (!note.empty()) Upward<TaskToasts>::Get().ShowMessage(note, false);
}

}  // namespace zr
