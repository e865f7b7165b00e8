#include "gui/file_requestor.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "base/text.h"
#include "base/text_format.h"
#include "base/text_match.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/drop_down_box.h"
#include "gui/event_routing.h"
#include "gui/focus.h"
#include "gui/form_layout.h"
#include "gui/framed_window.h"
#include "gui/simple_dialog.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "gui/toolkit_messages.h"
#include "platform/code_page.h"
#include "platform/os_files.h"

#include <algorithm>
#include <filesystem>

std::optional<std::string> PresetFileAnswer;

namespace {

constexpr int message_okay = 1;
constexpr int gap = 8, row_height = 22, label_width = 50, button_width = 90;

// The running folder when there is no such folder.
std::string WholePath(const std::string& folder)
{
    const std::filesystem::path found = platform::FindPath(folder).value_or(".");
    std::error_code error;
    return (std::filesystem::absolute(found, error) / "").lexically_normal();
}

std::string ShownName(const std::string& name)
{
    return MarkupOf(platform::FromUtf8(name));
}

class FileChooser : public GUIFramedWindow {
public:
    FileChooser(GUIObject* parent, FileRequest request)
        : GUIFramedWindow(0, 0, 440, 340, request.Title, TitleBar::Close),
          request_(std::move(request))
    {
        Background = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
        list_->Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
        list_->Flags &= ~FlagDisplayOnly;
        for (const FileFilter& filter : request_.Filters)
            filters_->AddItem(filter.Description);
        for (GUIObject* child :
             std::initializer_list<GUIObject*>{list_, name_, filters_, okay_, cancel_})
            AddChild(child);
        name_->NextTabObject = list_;
        list_->NextTabObject = name_;

        CentreIn(*parent, *this);
        parent->AddChild(this);
        MakeModal(this, name_);
        ShowInFront(parent, this);
        ShowFolder(WholePath(request_.Folder));
    }

    void LayoutChildren() override
    {
        const int left = LeftBorder + gap, width = Width - RightBorder - gap - left;
        int y = Height - BottomBorder - gap;
        const auto Put = [&](GUIObject* object, int x, int w) {
            object->X = x;
            object->Y = y;
            object->Width = w;
        };
        y -= okay_->Height;
        Put(okay_, left + width - 2 * button_width - gap, button_width);
        Put(cancel_, left + width - button_width, button_width);
        y -= filters_->Height + gap;
        Put(filters_, left + label_width, width - label_width);
        y -= row_height + gap;
        Put(name_, left + label_width, width - label_width);
        const int list_bottom = y - gap;
        y = TopBorder + row_height + gap;
        Put(list_, left, width);
        list_->Height = list_bottom - y;
        GUIFramedWindow::LayoutChildren();
    }

    void DrawChildren(int x, int y) override
    {
        Font2& font = TextFont();
        const auto Label = [&](int row, const std::string& text) {
            font.Print(x + LeftBorder + gap, y + row + 3, "@W@Z" + text);
        };
        Label(TopBorder + gap / 2, ShownName(folder_));
        Label(name_->Y, GetString("Name"));
        Label(filters_->Y, GetString("Type"));
        GUIFramedWindow::DrawChildren(x, y);
    }

    // What is typed into the field doesn't search the list.
    bool HandleKey(unsigned key, unsigned modifiers) override
    {
        if (key == GUIKeyEscape) {
            End("");
            return true;
        }
        return KeyOwner == name_ && !(modifiers & GUIKey)
                   ? name_->HandleKey(key, modifiers)
                   : GUIFramedWindow::HandleKey(key, modifiers);
    }

protected:
    ~FileChooser() override = default;

    bool HandleMessage(const GUIMessage& message) override
    {
        switch (message.Code) {
        case MessageLinePressed:
        case MessageLineSelectedByKey:
            Take(names_[message.P1]);
            return true;
        case MessageLineDoubleClicked:
        case MessageLineEntered:
            Take(names_[static_cast<TextLine*>(message.P4)->Data]);
            Accept();
            return true;
        case MessageEnter:
        case message_okay:
            Accept();
            return true;
        case MessageMenuChosen:
            ShowFolder(folder_);
            return true;
        case MessageCloseWindow:
            End("");
            return true;
        default:
            return GUIFramedWindow::HandleMessage(message);
        }
    }

private:
    void ShowFolder(const std::string& folder)
    {
        folder_ = folder;
        names_ = {"../"};
        for (const std::string& name : platform::ListFolders(folder))
            names_.push_back(name + "/");
        const size_t folders = names_.size();
        for (const std::string& pattern : Patterns())
            for (std::string& name : platform::ListFiles(folder + pattern))
                names_.push_back(std::move(name));
        const auto ComesBefore = [](const std::string& a, const std::string& b) {
            return stricmp_numerically(a, b) < 0;
        };
        std::sort(names_.begin() + 1, names_.begin() + folders, ComesBefore);
        std::sort(names_.begin() + folders, names_.end(), ComesBefore);

        list_->BeginUpdate();
        list_->ClearText();
        for (size_t i = 0; i < names_.size(); ++i)
            list_->AddLineAtBottom(ShownName(names_[i]), i);
        list_->EndUpdate();
        RedrawRegion();
    }

    std::vector<std::string> Patterns() const
    {
        return SplitText(
            request_.Filters.empty() ? "*" : request_.Filters[filters_->GetSelectedValue()].Pattern,
            ';');
    }

    // He may leave out the ending that the files shown have.
    std::string Find(const std::string& wanted) const
    {
        std::optional<std::string> found = platform::FindPath(wanted);
        for (const std::string& pattern : Patterns())
            if (!found)
                found = platform::FindPath(wanted + pattern.substr(1));
        return found.value_or(wanted);
    }

    void Take(const std::string& name)
    {
        taken_ = name;
        name_->Set(ShownName(name));
    }

    // Opens the folder or ends with the file that the field names.
    void Accept()
    {
        // A name may have letters that the field cannot show.
        const std::string name = name_->Text() == ShownName(taken_)
                                     ? taken_
                                     : platform::ToUtf8(PlainText(name_->Text()));
        if (name.empty())
            return;
        const std::filesystem::path wanted = std::filesystem::path(folder_) / name;
        const std::string path = Find(wanted);
        std::error_code error;
        if (std::filesystem::is_directory(path, error)) {
            name_->Clear();
            ShowFolder(WholePath(path));
        } else if (
            std::filesystem::is_regular_file(path, error) ||
            (request_.Save && std::filesystem::is_directory(wanted.parent_path(), error))) {
            End(MakePathNameRelativeToCurrentWorkingDir(path));
        } else {
            SayWhatIsMissing(wanted);
        }
    }

    void SayWhatIsMissing(const std::filesystem::path& wanted)
    {
        const std::filesystem::path folder = wanted.parent_path();
        std::error_code error;
        const bool has_folder = std::filesystem::is_directory(folder, error);
        const std::string missing = has_folder ? wanted.filename().string()
                                               : MakePathNameRelativeToCurrentWorkingDir(folder);
        const std::string format = has_folder ? GetFormat("There is no file named @Y%s@W.")
                                              : GetFormat("There is no folder named @Y%s@W.");
        new GUISimpleDialogBox(
            Parent, {.Title = Title,
                     .Text = SPrintF(format, ShownName(missing)),
                     .Okay = DialogOnlyCloses});
    }

    void End(const std::string& file)
    {
        Destroy(this);
        request_.Answer(file);
    }

    const FileRequest request_;
    std::string folder_;             // with a slash at its end
    std::vector<std::string> names_; // by the data of their lines; folders have a slash
    std::string taken_;              // out of the list

    GUITextBox* const list_ = new GUITextBox(0, 0, 0, 0, SelectionOnParchment);
    GUIStringGadget* const name_ = new GUIStringGadget(0, 0, 0, row_height);
    GUIDropDownBox* const filters_ = new GUIDropDownBox(0, 0, 100);
    GUIButton* const okay_ = AddAButton(0, 0, button_width, message_okay, StandardOkay);
    GUIButton* const cancel_ = AddAButton(0, 0, button_width, MessageCloseWindow, StandardCancel);
};

} // namespace

void GUIFileRequestor(FileRequest request)
{
    if (PresetFileAnswer)
        request.Answer(*std::exchange(PresetFileAnswer, {}));
    else
        new FileChooser(GUIObjList[0], std::move(request));
}
