/*
 * Packs a content folder into the files of an installation and of a content server, with a state
 * and a cache in the output folder so that later runs can reuse earlier results. A run builds up
 * to two releases, that of the installation and then the latest, each from resources, then tables,
 * then scripts, since the later two take in what resources yielded. Both builds share version
 * records, assigned numbers and the cache, so their order matters. Files for clients are written
 * after both builds have succeeded, and the state after them.
 */
#include "demo/pack/World.h"

#include <algorithm>
#include <filesystem>
#include <optional>
#include <set>

#include "app/Classes.h"
#include "core/config/DataConfig.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "demo/pack/LoginScenes.h"
#include "demo/pack/Releases.h"
#include "demo/pack/ShaderNumbers.h"
#include "demo/pack/Sources.h"
#include "demo/pack/TablesAndScripts.h"
#include "demo/pack/UpdateFiles.h"
#include "demo/pack/types/Clips.h"
#include "demo/pack/types/Types.h"
#include "engine/Classes.h"
#include "engine/lua/LuaLZ4Helper.h"
#include "platform/app/system_info.h"
#include "platform/assets/bundle.h"
#include "platform/base/crypto.h"
#include "platform/base/number.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/object/phases.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/tables/ResinfoWriter.h"
#include "resources/tables/ResourceRelationshipCsv.h"
#include "resources/ui/UIInfoCsv.h"
#include "tools/Tools.h"

namespace client {

namespace {

// A table as it stands in its source.
struct RawTable : CsvWrapper {
  void _Save(bool) override {}
};

struct Resource {
  ResInfoPtr row;
  bool later;        // not part of the installation: fetched when it is used
  std::string file;  // packed
  PackYield yield;
};

// All that clients read, as one release has it.
struct Release {
  int32_t resourceVersion, scriptVersion;
  // After addTables the table pack is the last of these, so that it is installed, versioned and
  // served like the others.
  std::vector<Resource> resources;
  PackYield clips;  // which model has which
  Bytes table, description, scripts;
};

// The description has a row of its own, so that repairs find out when it is missing.
constexpr int32_t kDescription = DataConfig::s_CustomDataEnd;

// Each line ends with a line break, so the text can stand in front of a file without running into
// its first line: {"csv", 7} gives "csv=7" and a break.
std::string numbers(std::initializer_list<std::pair<const char*, int32_t>> lines) {
  std::string text;
  for (const auto& [key, value] : lines) text += std::string(key) + "=" + toText(value) + "\n";
  return text;
}

// Scripts ask the interface for these by name, and capitals don't count there.
bool isOfInterface(eResType type) {
  using enum eResType;
  // Names of these types must differ in more than capitals, which rows() checks, and they go in
  // small letters into the table "uiinfo".
  constexpr eResType types[] = {ePlumeResource, eUIAtlas, eUIFont, eUITex, eTex, eEffect};
  return std::ranges::find(types, type) != std::end(types);
}

// "map" of "tables/map.csv".
std::string stem(const std::string& path) { return fileName(path).substr(0, fileName(path).rfind('.')); }

// Files that make up a folder: the others in it are deleted at the end.
class Folder {
 public:
  explicit Folder(const std::string& path) : path_(path) {}

  // One that is there already stays as it is.
  void add(const std::string& name, ByteView content) {
    const std::string file = joinPath(path_, name);
    // The sizes are compared first, so a file of another size is replaced without being read.
    if (!fileExists(file) || fileSize(file) != int64_t(content.size()) || !std::ranges::equal(readFile(file), content))
      replaceFile(file, content, false);
    // Noted even if the file was left alone, because finish() deletes what isn't noted.
    sizes_.set(name, content.size());
  }
  // The same content under another name, as one file where the disk can do that.
  void addAgain(const std::string& name, const std::string& added) {
    const std::string file = joinPath(path_, name), other = joinPath(path_, added);
    std::error_code fault;
    // If the name is missing, this gives false and sets the error code, and the link is made. If
    // both names are one file already, nothing is left to do.
    if (!std::filesystem::equivalent(file, other, fault)) {
      // A link can't be made over a name that exists, so the old file has to go first.
      deleteFile(file);
      std::filesystem::create_hard_link(other, file, fault);
      if (fault) copyFile(other, file);
    }
    // The other name must have been added to this folder before, as its size is taken from there.
    sizes_.set(name, sizes_[added]);
  }
  // The files of a source folder, as they are but for the text in front of one of them, and for login scenes.
  void add(const Sources& sources, const std::string& folder, const std::string& changed, const std::string& text) {
    for (const std::string& source : sources.list(folder)) {
      if (source.starts_with(kSceneFolder + "/")) continue;
      // "server/start_config.txt" of the folder "server" becomes "start_config.txt", which is also
      // the form that `changed` must have. If no file has that name, the text is written nowhere.
      const std::string name = source.substr(folder.size() + 1);
      Bytes content = readFile(sources.find(source));
      if (name == changed) content.insert(content.begin(), text.begin(), text.end());
      // The client takes the end of its last line for another line, and all else for a part of an entry.
      if (name == "ver.txt") content = ByteView(trimmed(replaceAll(ByteView(content).text(), "\r", ""))).copy();
      add(name, content);
    }
  }
  // Deletes every file below the folder that wasn't added, and hands over the sizes by name, which
  // isWhole() compares later. The sizes are moved out, so this comes last and once.
  Json finish() {
    for (const std::string& file : listFiles(path_, "*", true))
      if (!sizes_.has(file.substr(joinPath(path_, "").size()))) deleteFile(file);
    return std::move(sizes_);
  }

 private:
  const std::string path_;
  Json sizes_{Json::Object{}};
};

class Packer {
 public:
  // Sets the platform and registers the classes before anything is packed, then takes up the state
  // of the last run. Without a state.json the releases and numbers start out empty. The latest
  // release sees the content alone, the first one has the folder "first" ahead of it.
  Packer(const std::string& content, const std::string& output)
      : content_(content), latest_({content}), first_({joinPath(content, "first"), content}), output_(output) {
    // File names are those of the client's platform.
    PlatformDefine::setEngineRuntimePlatform(EnginePlatform::GetEnginePlatformFromCorva(runtimePlatform()));
    GlobalConfig::setUseDevelop(false);
    ResType::Init();
    registerEngineClasses();
    registerAppClasses();
    registerToolClasses();
    if (const std::string state = joinPath(output, "state.json"); fileExists(state))
      state_ = parseJson(readText(state));
    resources_ = Releases(state_["resources"]);
    scripts_ = Releases(state_["scripts"]);
    for (const auto& [name, id] : state_["numbers"].members()) numbers_[name] = int32_t(id.whole());
    // The set is sorted, which lets resource() find all results of one source by the start of
    // their names.
    if (const std::string cache = joinPath(output, "cache"); folderExists(cache))
      for (const std::string& file : listFiles(cache, "*.yield")) yields_.insert(file);
    ForgetSums();
    // The program that packs counts as a source of everything.
    std::error_code none;
    // The time at which the running program was last written. It goes into the cache's file names
    // and into the sums of installation and server, so a newly built packer makes all of them
    // anew.
    program_ = std::to_string(std::filesystem::last_write_time("/proc/self/exe", none).time_since_epoch().count());
  }

  ~Packer() { EndPackManagers(); }

  // Builds the installation if it is out of date, then the latest release, and writes what clients
  // get after both. An error during the builds or the language check thus leaves installation,
  // server files and state as they were, though the cache may have grown.
  PackResult run() {
    // Kept from before the builds, which may raise them; the comparison at the end tells whether
    // there is a new release.
    const int32_t resources = resources_.top, scripts = scripts_.top;
    const std::string sum = installationSum();
    std::optional<Release> installation;
    std::map<std::string, Bytes> scenes;
    PackYield ofScenes;
    // The installation is made anew if its own sources or the program changed, if a file is
    // missing or has another size, or if the login scenes are out of date. Other changes of the
    // content reach clients as updates.
    if (state_["installation"]["sum"].text() != sum || !isWhole("installation") ||
        !PackYield::from(state_["installation"]["scenes"]).isCurrent()) {
      if (resources_.top > 0) ++resources_.top;  // newer than anything that a client may have
      // With the highest number as the installed version no row counts as newer than the
      // installation, so addTables lists just those that are fetched later. The real version is
      // set after the build, and the latest release is compared with that.
      resources_.installed = INT32_MAX;
      installation = build(first_);
      scenes = PackLoginScenes(first_, ofScenes);
      resources_.installed = installation->resourceVersion;
      scripts_.installed = installation->scriptVersion;
    }
    // Must follow the installation's build: it goes on from the same version records and needs the
    // installed versions to tell what is newer.
    const Release latest = build(latest_);
    checkLanguages();

    // Nothing was wrong. Now the files.
    if (installation)
      state_.set("installation", Json(Json::Object{})
                                     .set("sum", sum)
                                     .set("files", install(*installation, scenes))
                                     .set("scenes", ofScenes.stored()));
    // These must be set before serverSum(), which reads both from the state; otherwise a new
    // release would be compared by its old versions.
    state_.set("resources", resources_.stored()).set("scripts", scripts_.stored());
    if (const std::string served = serverSum(); state_["server"]["sum"].text() != served || !isWhole("server"))
      state_.set("server", Json().set("sum", served).set("files", serve(latest)));
    Json numbers(Json::Object{});
    // Numbers that no row got in this run are dropped, and may go to other rows in a later one.
    for (const auto& [name, id] : numbers_)
      if (given_.contains(id)) numbers.set(name, id);
    state_.set("numbers", std::move(numbers));
    // Written after all files for clients. If something throws before, the old state stays, and
    // the next run compares with that again.
    replaceFile(joinPath(output_, "state.json"), writeJson(state_, JsonStyle::Indented));
    // Results that neither build asked for are deleted, so the cache doesn't grow with each change
    // of a source.
    for (const std::string& file : listFiles(joinPath(output_, "cache")))
      if (!used_.count(file)) deleteFile(file);
    const bool released = latest.resourceVersion != resources || latest.scriptVersion != scripts;
    return {latest.resourceVersion, latest.scriptVersion, released, made_, installation.has_value()};
  }

 private:
  // Resources come first: tables and scripts take in the rows and scripts that they yielded. The
  // version numbers are read at the end, when addTables and scripts() have entered their sums.
  Release build(const Sources& sources) {
    Release release;
    addResources(sources, release);
    addTables(sources, release);
    release.scripts = scripts(sources, release.resources);
    release.resourceVersion = resources_.top;
    release.scriptVersion = scripts_.top;
    return release;
  }

  // What `make` gave for the same sources, the last time that they were packed.
  std::string cachePath(const std::string& sources) const {
    // The name is a sum of the program and the sources, so another program or source leads to
    // another file and nothing has to be compared.
    return joinPath(output_, "cache/" + md5(program_ + sources));
  }
  // Gives the path of the result, and calls `make` just if there is no such file. `sources` must
  // therefore name all that the result depends on: what is left out can change without a new
  // result.
  template <class F>
  std::string cached(const std::string& sources, const F& make) {
    const std::string path = cachePath(sources);
    used_.insert(path);
    if (!fileExists(path)) {
      replaceFile(path, make(), false);
      ++made_;
    }
    return path;
  }

  // --- Resources

  void addResources(const Sources& sources, Release& release) {
    std::vector<SourceRow> all = rows(sources);
    addYielded(all, sources);

    // Models may use the pictures of the content.
    const Ref<Bundle> pictures = Bundle::openFolder(sources.find("pictures"), "pictures");
    for (const SourceRow& one : all) release.resources.push_back(resource(PackJob(one, all, sources), one));
    // In a loop of its own, so that all keys and jobs see the rows before sizes and sums are
    // entered. Otherwise a cache name could depend on which rows were packed earlier.
    for (const Resource& one : release.resources) measure(one);
    pictures->unload(true);
    // Needs the heights of the figures, which addYielded collected.
    CheckDisplays(sources, all, heights_);
    release.clips = ClipTable(sources, all);
  }

  // A file is called after its source and after all else that its job used, and stays as long as these are the same.
  Resource resource(PackJob job, const SourceRow& one) {
    // The first part of the name comes from what is known before packing: the row and its source.
    // What else a job uses is known after it, so the sum of the yield makes up the second part,
    // and several results for one source can lie side by side.
    const std::string key = cachePath(one.row->ToString() + SumOf(one.source)) + "_", extension = ".yield";
    const auto take = [&](const std::string& file, PackYield yield) {
      used_.insert({file, file + extension});
      return Resource{one.row, one.later, file, std::move(yield)};
    };
    // Goes through the files that start with the key. In the sorted set they stand together, from
    // the first one not below the key to the first with another start.
    for (auto known = yields_.lower_bound(key); known != yields_.end() && known->starts_with(key); ++known) {
      const std::string file = known->substr(0, known->size() - extension.size());
      PackYield yield = PackYield::from(parseJson(readText(*known)));
      // A result counts if its packed file is there, if these sources give all that it used, and
      // if that is still the same.
      if (fileExists(file) && usesOnly(yield, job.content) && yield.isCurrent(job.all))
        return take(file, std::move(yield));
    }
    const Bytes made = pack(job, one);
    freeDeadMemory();  // no frame ends here
    // The sum has to be in the yield before that is stored: measure() takes it from there, also in
    // later runs that don't pack the file again.
    job.yield.sum = md5(made);
    const std::string yield = writeJson(job.yield.stored()), file = key + md5(yield);
    replaceFile(file, made, false);
    replaceFile(file + extension, yield, false);
    // Lets the build of the latest release find what the installation's build has just made.
    yields_.insert(file + extension);
    ++made_;
    return take(file, std::move(job.yield));
  }

  // The first release has some files that are older than those of the latest.
  bool usesOnly(const PackYield& yield, const Sources& sources) const {
    // A result that used "first/tables/map.csv" is good for the first release but refused for the
    // latest. The sources are told apart by address, so first_ itself has to be passed, not a
    // copy.
    return std::ranges::all_of(yield.used, [&](const auto& used) {
      return sources.gives(used.first) &&
             (&sources == &first_ || !used.first.starts_with(joinPath(content_, "first/")));
    });
  }

  static Bytes pack(PackJob& job, const SourceRow& one) {
    const PackType* type = FindPackType(job.row.m_Type);
    if (!type) throw job.wrong("nothing packs resources of the type " + ResType::Type2String(job.row.m_Type) + " yet");
    // A row may bring its own function, which goes before that of its type. The type must be a
    // known one even then.
    return Blaming(job.source, [&] { return one.pack ? one.pack(job) : type->pack(job); });
  }

  // Rows that come with others get free numbers of their types, and keep them: clients fetch what has a new one.
  void addYielded(std::vector<SourceRow>& all, const Sources& sources) {
    // Works on written rows first, whose numbers and names are fixed, and fits the yielded ones in
    // around them.
    std::set<int32_t> ids;
    std::set<std::string> names;
    for (const SourceRow& one : all) ids.insert(one.row->m_ResID), names.insert(one.row->m_OrgName);
    // If a written row now has a number that was assigned before, the written row wins and the
    // yielded one gets a new number.
    std::erase_if(numbers_, [&](const auto& known) { return ids.contains(known.second); });
    // Known numbers count as taken even before their rows turn up, so a new row can't get the
    // number of one that comes later in the loop.
    for (const auto& [name, id] : numbers_) ids.insert(id);
    // The end is fixed before the loop: rows that are added here don't yield further ones.
    for (size_t i = 0, written = all.size(); i < written; ++i) {
      for (SourceRow& more : Blaming(all[i].source, [&] { return yieldedBy(all[i], sources); })) {
        if (!names.insert(more.row->m_OrgName).second)
          throw SourceError(more.source, 0, "the name \"" + more.row->m_OrgName + "\" is taken");
        int32_t& id = numbers_[ResType::Type2String(more.row->m_Type) + " " + more.row->m_OrgName];
        // A new entry of the map is 0. The search starts at the type's first number and goes up
        // until one can be inserted: if that is 500, and 500 and 501 are taken, the row gets 502.
        if (id == 0)
          for (id = AllResinfo_Csv().GenResID(more.row->m_Type); !ids.insert(id).second;) ++id;
        given_.insert(more.row->m_ResID = id);
        all.push_back(std::move(more));
      }
    }
  }

  // Gives the rows that come along with one row, or none if its type yields nothing. A model that
  // was made from a glTF file takes the way over its figure, whose clips become rows; all others
  // use the function of their type.
  std::vector<SourceRow> yieldedBy(const SourceRow& one, const Sources& sources) {
    const PackType* type = FindPackType(one.row->m_Type);
    if (!type || !type->alsoYields) return {};
    const std::string gltf = one.row->m_Type == eResType::eModel ? GltfOf(one.source, one.row->m_OrgName) : "";
    if (gltf.empty()) return type->alsoYields(one, sources);
    // Only a change of the figure itself has its large file read again, not one of tables/animation.csv.
    const Json facts =
        parseJson(readText(cached("figure " + gltf + SumOf(one.source), [&] { return writeJson(FigureFacts(gltf)); })));
    // Set here even if the facts come from the cache, as CheckDisplays needs the heights in each
    // run.
    heights_[one.row->m_OrgName] = float(facts["height"].number());
    return ClipsOfFigure(one, gltf, facts, sources);
  }

  // Of two rows with one id the client takes the later, without a word.
  static void checkMapIds(const std::vector<Resource>& all) {
    // Maps each id to the resource that brought it first. If a second map brings the id "12", the
    // error is laid to the second and its text names the first.
    std::map<std::string, std::string> names;
    for (const Resource& one : all)
      if (const auto rows = one.yield.tables.find("map"); rows != one.yield.tables.end())
        for (const std::vector<std::string>& cells : rows->second)
          if (const auto [first, isNew] = names.emplace(cells[0], one.row->m_OrgName); !isNew)
            throw SourceError(one.row->m_OrgName, 0, "the map " + first->second + " has the id " + cells[0] + " too");
  }

  // The text tables, with the rows that resources brought along.
  std::vector<std::string> tableFiles(const Sources& sources, const Release& release) const {
    const std::vector<Resource>& all = release.resources;
    checkMapIds(all);
    // Sorted by name, so the paths come out in the same order each time. addTables makes a cache
    // key of them, which another order would change.
    std::map<std::string, std::string> files, titles, added;  // by the table's name
    for (const std::string& name : sources.list("tables")) files[stem(name)] = sources.find(name);
    std::vector<const PackYield*> yields{&release.clips};
    for (const Resource& one : all) yields.push_back(&one.yield);
    const PackYield features = featureRows(files.count("featureinfo") ? files["featureinfo"] : "", all);
    yields.push_back(&features);
    for (const PackYield* yield : yields) {
      // The first title of a table stays; later ones are ignored, as insert doesn't replace.
      titles.insert(yield->titles.begin(), yield->titles.end());
      for (const auto& [table, rows] : yield->tables) {
        for (const std::vector<std::string>& cells : rows) {
          for (const std::string& cell : cells)
            added[table] += cell.find(',') == cell.npos ? "," + cell : ",\"" + cell + "\"";
          added[table] += "\n";
        }
      }
    }
    for (const auto& [table, rows] : added) {
      // Read before the next statement points the entry to the joined file. Titles serve just for
      // tables without a source of their own.
      const std::string above = files.count(table) ? SourceTable(files[table]).text : titles[table];
      // The first three bytes mark the text as UTF-8. Both builds write to the same paths, so a
      // path holds this release's rows only until the next build.
      replaceFile(files[table] = joinPath(output_, "cache/tables/" + table + ".csv"), "\xEF\xBB\xBF" + above + rows,
                  false);
    }
    std::vector<std::string> paths;
    for (const auto& [table, file] : files) paths.push_back(file);
    return paths;
  }

  // Scripts and tables name resources; the table "featureinfo" has their numbers. Its source needs rows only for
  // further names, and for models with colours.
  static PackYield featureRows(const std::string& source, const std::vector<Resource>& all) {
    std::set<std::string> named;
    if (!source.empty()) {
      // Names in the first column of the source are left out below, so a written row with a colour
      // isn't followed by a second one without.
      SourceTable table(source);
      for (int32_t row = 0; row < table.csv.GetRows(); ++row) named.insert(table.csv.GetData(row, 0));
    }
    PackYield features;
    features.titles["featureinfo"] = TableTitles({"ResName:string", "ResID:int", "Color:string"});
    for (const Resource& one : all)
      if (!named.count(one.row->m_OrgName))
        features.tables["featureinfo"].push_back({one.row->m_OrgName, toText(one.row->m_ResID), ""});
    return features;
  }

  // Must run before addTables makes its sums of the rows. The checksum comes from the yield, which
  // saves reading a large file again.
  static void measure(const Resource& one) {
    one.row->m_Size = int32_t(fileSize(one.file));
    one.row->m_MD5 = one.yield.sum;
  }

  static std::vector<SourceRow> rows(const Sources& sources) {
    // The shaders have no line in resources.csv, so their row is put in front here.
    std::vector<SourceRow> all{
        {std::make_shared<ResInfo>("allshaderes", "bytes/", 0, eResType::eShader, 0, DataConfig::s_LoadShaderID),
         "assets/shaders", false}};
    // The columns of resources.csv in their order; a new column has to be added at the same place
    // in both.
    enum { Id, Name, Folder, Type, Source, Number, Text, Later };
    SourceTable table(sources.find("resources.csv"));
    const std::set<int32_t> own{DataConfig::s_Resinfo, DataConfig::s_CsvDataID, DataConfig::s_LoadShaderID};
    // All numbers of the table are collected before any row is checked, so that a number which an
    // error offers as free isn't used further down.
    std::set<int32_t> ids = own;
    for (int32_t i = 0; i < table.csv.GetRows(); ++i) ids.insert(table.csv.GetIntData(i, Id));
    // These names belong to rows that the packer adds itself.
    std::set<std::string> names{"allshaderes", "csv", "resinfo", "pack_desc"}, ofInterface;
    for (int32_t i = 0; i < table.csv.GetRows(); ++i) {
      const auto text = [&](int32_t column) { return table.csv.GetData(i, column); };
      for (const int32_t column : {Id, Name, Type, Source})
        if (text(column).empty())
          throw table.wrong(i, "the " + table.csv.GetEnglishNameByIndex(column) + " is missing");
      const int32_t id = table.csv.GetIntData(i, Id);
      const eResType type = ResType::String2Type(text(Type), false);
      if (type == eResType::eUnDefine)
        throw table.wrong(
            i, "there is no type \"" + text(Type) +
                   "\"; the usual ones are plume (a view), model, scenecfg (a map), effect, sound, cut, tex, uitex, "
                   "uiatlas, font, material and movie");
      int32_t free = AllResinfo_Csv().GenResID(type);
      // Tests the type's own first number: if even that is in no range, the type has none, and its
      // rows may have any number but the three reserved ones.
      const bool hasRange = AllResinfo_Csv::CheckIdInCorrectRange(type, free);  // videos have none
      if (own.count(id) || (hasRange && !AllResinfo_Csv::CheckIdInCorrectRange(type, id))) {
        while (ids.count(free)) ++free;
        throw table.wrong(i, "the number " + toText(id) + " belongs to another type; " + toText(free) + " is free");
      }
      // Clients look for resources by name, too, and keep only the last one of a name.
      if (!names.insert(text(Name)).second) throw table.wrong(i, "the name \"" + text(Name) + "\" is taken");
      if (isOfInterface(type) && !ofInterface.insert(toLower(text(Name))).second)
        throw table.wrong(i, "the name \"" + text(Name) + "\" is taken by one with other capitals");
      const auto row = std::make_shared<ResInfo>(text(Name), joinPath(text(Folder), ""), 0, type, 0, id);
      if (!row->IsSafe()) throw table.wrong(i, "the folder leads out of the world");
      const bool isTemplate =
          type == eResType::eModel || type == eResType::eEffect || type == eResType::eSkeletonModel2D;
      // For these types the column Number is ignored.
      row->m_ResExr = isTemplate ? 1 : table.csv.GetIntData(i, Number);  // all in one file
      row->m_ExtString = text(Text);
      if (type == eResType::eFont) {  // which languages and scripts find by small letters alone
        if (const std::string small = toLower(text(Name)); text(Name) != small)
          throw table.wrong(i, "a font's name has no capital letters: \"" + small + "\"");
        // Without a text the font's own name is used.
        row->m_ExtString = toLower(text(text(Text).empty() ? Name : Text));
      }
      // An absolute path is taken as it is, others are looked up in the sources. For the first
      // release that can give an older file.
      const std::string source = text(Source).starts_with('/') ? text(Source) : sources.find(text(Source));
      if (text(Source).empty() || source.empty()) throw table.wrong(i, "there is no file \"" + text(Source) + "\"");
      all.push_back({row, source, table.csv.GetBoolData(i, Later)});
    }
    return all;
  }

  static void addInterfaceNames(const std::vector<Resource>& all, UIInfoCsv& names) {
    names.ReCreateCSVTitle();
    for (const Resource& one : all)
      if (isOfInterface(one.row->m_Type)) names.AddUICSV({toLower(one.row->m_OrgName), one.row->m_ResID});
  }

  // The table pack is a resource too. All rows get their versions here.
  void addTables(const Sources& sources, Release& release) {
    std::vector<Resource>& all = release.resources;
    const std::vector<std::string> files = tableFiles(sources, release);
    std::string content;
    // The key has the name and checksum of each table, so the pack is made anew when one is
    // changed, added, removed or renamed.
    for (const std::string& file : files) content += fileName(file) + " " + *md5OfFile(file);  // one may be new
    const std::string pack = cached(content, [&] { return PackTables(files); });
    all.push_back({std::make_shared<ResInfo>("csv", "bytes/", 0, eResType::eCsvList, 0, DataConfig::s_CsvDataID), false,
                   pack, PackYield{.sum = *md5OfFile(pack)}});
    measure(all.back());

    std::map<std::string, std::string> sums;
    // Taken before the versions are entered below, so a version doesn't count as a change of its
    // own row.
    for (const Resource& one : all) sums[toText(one.row->m_ResID)] = md5(one.row->ToString());
    resources_.take(sums);

    AllResinfo_Csv rows;
    ResourceRelationshipCsv needs;
    rows.ReCreateCSVTitle();
    needs.ReCreateCSVTitle();
    // What isn't as the installation has it is fetched from the server, should its download be missing.
    std::vector<int32_t> notInstalled;
    // If anything is newer than the installation, so are the table of rows and the description.
    // While the installation itself is built, this doesn't hold, as its version is set to the
    // highest number then.
    if (resources_.top > resources_.installed) notInstalled = {DataConfig::s_Resinfo, kDescription};
    for (const Resource& one : all) {
      one.row->m_Version = resources_.files[toText(one.row->m_ResID)].version;
      rows.AddRes(one.row);
      // With version 5 installed, a row of version 6 is listed and one of version 5 isn't, unless
      // it is fetched later anyway.
      if (one.later || one.row->m_Version > resources_.installed) notInstalled.push_back(one.row->m_ResID);
      if (one.yield.needs.empty()) continue;
      const auto relation = std::make_shared<RESOURCERELATIONSHIP>();
      relation->m_perfResId = one.row->m_ResID;
      relation->ResRelations[size_t(RESOURCERELATIONSHIP::CheckID("TexRes"))] =
          one.yield.needs;  // the kind doesn't matter
      needs.AddRelationship(relation);
    }
    // Has to be complete before its row is made, which states its size and checksum.
    release.description = WritePackDescription({}, notInstalled, false);
    const auto description = std::make_shared<ResInfo>("pack_desc", "", resources_.top, eResType::eCustom,
                                                       int32_t(release.description.size()), kDescription);
    description->m_MD5 = md5(release.description);
    rows.AddRes(description);
    // This row lies in the very table that it stands for, so it can't state the size or checksum
    // of that; it has the version alone.
    rows.AddRes(
        std::make_shared<ResInfo>("resinfo", "bytes/", resources_.top, eResType::eResInfo, 0, DataConfig::s_Resinfo));

    const ShaderNumbers shaders;
    RawTable index;
    index.Csv().LoadStreamByString(shaders.table);
    UIInfoCsv names;
    addInterfaceNames(all, names);
    std::vector<std::pair<std::string, CsvWrapper*>> tables{
        {"resinfo", &rows}, {"shaderindex", &index}, {"resourcereleaseship", &needs}, {"uiinfo", &names}};
    // Owns the tables to which `tables` has plain pointers. They are allocated one by one, so they
    // stay in place when the list grows, and must live until the file is written.
    std::vector<std::unique_ptr<RawTable>> others;
    for (const std::string& file : files) {
      const std::string name = stem(file);
      if (AllCSV::String2Type(name) == eAllCSV::eCoreEnd) continue;  // one of the game's, which only the pack holds
      others.push_back(std::make_unique<RawTable>());
      others.back()->SetCsv(std::make_unique<CsvEx>(std::move(SourceTable(file).csv)));
      tables.emplace_back(name, others.back().get());
    }
    release.table = WriteResinfoFile(tables, {{"shaderpropertyinfo", shaders.properties}});
  }

  // --- Scripts

  Bytes scripts(const Sources& sources, const std::vector<Resource>& resources) {
    const std::string folder = joinPath(output_, "cache/scripts"), pack = joinPath(output_, "cache/scripts.zip");
    // Emptied first, as all that lies in the folder goes into the pack, also what a run that broke
    // off left there.
    deleteFolder(folder);
    for (const std::string& name : sources.list("scripts")) {
      const std::string file = sources.find(name);
      CheckScript(file);
      // "scripts/ui/start.lua" is stored as "Scripts/ui/start.lua".
      replaceFile(joinPath(folder, "Scripts" + name.substr(name.find('/'))), readFile(file), false);
    }
    for (const Resource& one : resources)
      for (const auto& [path, text] : one.yield.scripts) replaceFile(joinPath(folder, "Scripts/" + path), text, false);
    LuaLZ4Helper::LZ4Directory(folder, pack, 9);
    deleteFolder(folder);
    const Bytes bytes = readFile(pack);
    std::map<std::string, std::string> sums;
    // Scripts are compared one by one in their packed form, so an update can hold just those that
    // changed.
    for (const DiffItem& item : ReadPack(bytes)) sums[item.path()] = md5(item.packed);
    scripts_.take(sums);
    return bytes;
  }

  // --- The installation

  // This program, what only the installation holds, and which files are older there.
  std::string installationSum() const {
    std::string content = program_;
    for (const char* folder : {"installation", "first"})
      for (const std::string& name : latest_.list(folder)) content += name + " " + *md5OfFile(latest_.find(name));
    return md5(content);
  }
  // The installation, or what is served.
  bool isWhole(const char* part) const {
    // Runs after the sums were found equal, and compares presence and size of each file, not its
    // content.
    const std::string folder = part == std::string("server") ? served() : assets();
    for (const auto& [name, size] : state_[part]["files"].members())
      if (const std::string file = folder + name; !fileExists(file) || fileSize(file) != size.whole()) return false;
    return true;
  }
  // Both paths need the slash at the end, since isWhole() puts the names directly behind it.
  std::string assets() const { return joinPath(output_, "data/assets/"); }
  std::string served() const { return joinPath(output_, "server/"); }

  Json install(const Release& release, const std::map<std::string, Bytes>& scenes) {
    Folder folder(assets());
    for (const auto& [name, bundle] : scenes) folder.add("scenes/" + name, bundle);
    for (const Resource& one : release.resources)
      if (!one.later) folder.add(one.row->GetResFilePath(), readFile(one.file));
    folder.add("bytes/resinfo.bytes", release.table);
    folder.add("pack_desc.px", release.description);
    folder.add("origin_lua64.zip", release.scripts);
    // The versions stand in front of buildconfig.txt, where the client finds which release it has.
    folder.add(first_, "installation", "buildconfig.txt",
               numbers({{"resVersion", release.resourceVersion},
                        {"csv", release.resourceVersion},
                        {"luaVersion", release.scriptVersion}}));
    return folder.finish();
  }

  // --- The content server

  // Players choose from those that the start configuration lists.
  void checkLanguages() const {
    const std::string config = latest_.find("server/start_config.txt"), key = "language=";
    for (const std::string& line : split(readText(config), "\n")) {
      if (!line.starts_with(key)) continue;
      // "language=de|Deutsch;en|English" asks for "languages/de.json" and "languages/en.json".
      // Without a "|" the whole entry is the name, and empty entries are skipped.
      for (const std::string& one : split(trimmed(line).substr(key.size()), ";", Empty::Drop))
        if (const std::string file = "languages/" + one.substr(0, one.find('|')) + ".json"; latest_.find(file).empty())
          throw SourceError(config, 0, "there is no file " + file);
    }
  }

  std::string serverSum() const {
    // Versions of resources and scripts are part of it, so each new release is served even if the
    // folders "server" and "code" are unchanged.
    std::string content = program_ + writeJson(state_["resources"]) + writeJson(state_["scripts"]);
    for (const char* folder : {"server", "code"})
      for (const std::string& name : latest_.list(folder)) content += name + " " + SumOf(latest_.find(name));
    return md5(content);
  }

  Json serve(const Release& release) {
    Folder folder(served());
    folder.add(latest_, "server", "start_config.txt",
               numbers({{"resVersion", release.resourceVersion},
                        {"csvVersion", release.resourceVersion},
                        {"luaVersion", release.scriptVersion}}));
    serveResources(folder, release);
    serveScripts(folder, release);
    serveCode(folder);
    return folder.finish();
  }

  // The program in "code", as the patch that the start configuration announces.
  void serveCode(Folder& folder) {
    // Without a program there is no patch, and the start configuration needs no version for it.
    if (latest_.list("code").empty()) return;
    const std::string config = latest_.find("server/start_config.txt"), key = "tarvic_code_v=";
    std::string version = "0";
    for (const std::string& line : split(readText(config), "\n"))
      if (line.starts_with(key)) version = trimmed(line.substr(key.size()));
    // A missing line counts as 0 and text that is no number does too, so both end here.
    if (parseInt32(version).value_or(0) < 1) throw SourceError(config, 0, "the code needs a " + key + "1 or higher");
    const std::string program = latest_.find("code/client"), name = version + "_" + std::string(processorAbi());
    const Bytes pack = readFile(cached("code " + SumOf(program), [&] {
      const Bytes plain = readFile(program), packed = lz4Pack(plain, 1);
      // The size before packing goes along with the packed bytes.
      return WritePack({{"", "client", uint32_t(plain.size()), packed}});
    }));
    folder.add("tarvicDiff_0to" + name + ".zip", pack);
    folder.add("version_list_" + name + ".txt", "0 " + version + " " + toText(uint64_t(pack.size())) + " " + md5(pack));
  }

  void serveResources(Folder& folder, const Release& release) {
    constexpr int32_t kFirst = 1;  // the release that the first installation had
    const std::string top = toText(release.resourceVersion);
    // The name has the first and last four characters of the checksum: with one that starts with
    // 1a2b and ends with 9f0e, "NAME" becomes "NAME_1a2b9f0e". It changes with the content, not
    // with the version.
    const auto repair = [](const std::string& name, const std::string& sum, const std::string& extension) {
      return "StreamingAssets/" + name + "_" + sum.substr(0, 4) + sum.substr(sum.size() - 4) + extension;
    };
    // Table and description have the release's own version. All lines below start from a lower
    // one, so these two are in every packet.
    std::vector<PackedFile> changed{
        {"bytes/resinfo", release.resourceVersion, eResType::eResInfo, release.table, DataConfig::s_Resinfo},
        {"pack_desc", release.resourceVersion, eResType::eCustom, release.description}};
    for (const Resource& one : release.resources) {
      const ResInfo& row = *one.row;
      Bytes content = readFile(one.file);
      const std::string name = row.GetShortPathWithoutExt(), extension = row.GetResFilePath().substr(name.size());
      folder.add("StreamingAssets/" + name + "_v" + toText(row.m_Version) + extension, content);
      folder.add(repair(name, row.m_MD5, extension), content);
      // Left out are resources that are fetched when used and those that the first installation
      // had already.
      if (!one.later && row.m_Version > kFirst)
        changed.push_back({name, row.m_Version, row.m_Type, std::move(content), row.m_ResID});
    }
    folder.add("StreamingAssets/bytes/resinfo_v" + top + ".bytes", release.table);
    folder.add(repair("pack_desc", md5(release.description), ".px"), release.description);

    // Players may still have an earlier installation. They take the line with the lowest version, as none is theirs.
    std::vector<int32_t> versions;
    if (resources_.installed > kFirst) versions.push_back(kFirst);
    // With version 5 installed and 8 as the release, the updates start from 1, 5, 6 and 7. They
    // must go up, because files that are dropped for one start are gone for all that follow.
    for (int32_t from = resources_.installed; from < release.resourceVersion; ++from) versions.push_back(from);
    std::string list, packet, sums;
    for (const int32_t from : versions) {
      // A later release lacks less, or the same; then the packet, which may be large, isn't made again.
      const size_t known = std::erase_if(changed, [&](const PackedFile& file) { return file.version <= from; });
      const std::string name = "diff_" + toText(from) + "to" + top + "_0.zip";
      // Nothing fell away, so this packet would equal the last one made: it gets a second name,
      // and `sums` still holds for its line.
      if (known == 0 && !packet.empty()) {
        folder.addAgain(name, packet);
      } else {
        const std::vector<Bytes> packets{WriteUpdatePacket(changed)};
        folder.add(packet = name, packets[0]);
        sums = UpdateSums(packets);
      }
      list += VersionListLine(from, release.resourceVersion, sums);
    }
    folder.add("version_list_" + top + ".txt", list);
  }

  void serveScripts(Folder& folder, const Release& release) {
    const std::string top = toText(release.scriptVersion);
    const std::vector<DiffItem> all = ReadPack(release.scripts);
    std::string paths, list;
    // The first character, the slash, is left off.
    for (const DiffItem& item : all) paths += item.path().substr(1) + "\n";
    const auto add = [&](int32_t from, const Bytes& pack) {
      folder.add("LuaDiff64_" + toText(from) + "to" + top + ".zip", pack);
      list += toText(from) + " " + top + " " + toText(uint64_t(pack.size())) + " " + md5(pack) + "\n";
    };
    // The whole pack is offered as the update from 0, for clients without any scripts.
    add(0, release.scripts);
    // With version 4 installed and 6 as the release there are packs from 4 and from 5, each with
    // the scripts whose version is higher than its start.
    for (int32_t from = scripts_.installed; from < release.scriptVersion; ++from) {
      std::vector<DiffItem> changed;
      for (const DiffItem& item : all)
        if (scripts_.files[item.path()].version > from) changed.push_back(item);
      add(from, WritePack(std::move(changed)));
    }
    folder.add("LuaDiff64_0to" + top + ".txt", paths);
    folder.add("version_list_64_" + top + ".txt", list);
  }

  const std::string content_;
  const Sources latest_, first_;
  const std::string output_;
  std::string program_;
  // Read by the constructor and written at the end of run(); between them it has what the last run
  // left, until a part is replaced.
  Json state_;
  Releases resources_, scripts_;
  std::map<std::string, int32_t> numbers_;  // by type and name, of rows that come with others
  std::set<int32_t> given_;                 // those of them that are in use
  std::map<std::string, float> heights_;    // of figures, by their names
  // Files in used_ outlast the run, so whatever takes a result from the cache must enter it there.
  std::set<std::string> yields_, used_;     // files of the cache
  int made_ = 0;
};

}  // namespace

// The packer lives for this one call, and its destructor ends the managers after the result is
// made.
PackResult PackWorld(const std::string& content, const std::string& output) { return Packer(content, output).run(); }

}  // namespace client
