/*
 * Decodes and encodes PNG and JPEG through libpng's simplified interface and libjpeg, with the
 * rows turned over so that memory starts at the bottom. Decoding picks the format by the first
 * bytes, reads the header, has makeRoom check the size and allocate, and only then decodes into
 * that buffer. Small structs derive from the libraries' own and release their memory in
 * destructors, also when makeRoom throws in between. libpng reports failure by return value,
 * libjpeg by a jump back to the last setjmp; both end as an exception or false.
 */
#include "platform/base/image.h"

#include <csetjmp>
#include <cstdio>
#include <cstdlib>

// Both want stdio before them.
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include "platform/base/error.h"

namespace platform {

static constexpr size_t kBytesPerPixel = 4;

// Makes room for the pixels, once the size is known to be sound.
static void makeRoom(Picture& picture, uint32_t width, uint32_t height, size_t fileSize) {
  // Both tests run on the header's numbers before anything is allocated, so a damaged header
  // cannot ask for a huge buffer. A file of 100 bytes may claim at most 1,000,000 pixels. The
  // limit on the sides also keeps the conversions to int exact.
  if (width == 0 || height == 0 || width > uint32_t(kMaxPictureSide) || height > uint32_t(kMaxPictureSide))
    throw BadData("picture: a size of " + std::to_string(width) + " x " + std::to_string(height) + " is not allowed");
  // Not even a picture of one colour is packed more tightly than this.
  if (uint64_t(width) * height > uint64_t(fileSize) * 10000) throw BadData("picture: cut short");
  picture.width = int(width);
  picture.height = int(height);
  picture.pixels.resize(size_t(width) * height * kBytesPerPixel);
}

static void checkPixels(const Picture& p) {
  // The encoders read width * height * 4 bytes straight from the buffer and would run past the end
  // of a shorter one. The casts come before the product so that it is not computed in int.
  if (p.width <= 0 || p.height <= 0 || p.pixels.size() != size_t(p.width) * size_t(p.height) * kBytesPerPixel)
    throw Error("picture: the pixels do not fit its size");
}

// --- PNG

namespace {

struct PngImage : png_image {
  // libpng refuses a structure whose version is not set.
  PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
  ~PngImage() { png_image_free(this); }
  // Bottom row first.
  int stride() const { return -int(width * kBytesPerPixel); }
  [[noreturn]] void fail() const { throw BadData(std::string("picture: ") + message); }
};

bool isPng(ByteView file) { return file.text().starts_with("\x89PNG"); }

Picture decodePng(ByteView file) {
  PngImage image;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) image.fail();
  Picture picture;
  makeRoom(picture, image.width, image.height, file.size());
  // Reading the header has set this to the file's own format; replacing it makes libpng convert
  // grey, palette and 16-bit pictures to 8-bit RGBA.
  image.format = PNG_FORMAT_RGBA;
  // Without the flag, 16-bit files that name no colour space would be taken as linear and come out
  // brighter.
  image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
  // With a negative stride libpng still wants the start of the buffer and puts the top row at its
  // end. A width of 10 gives -40.
  if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), image.stride(), nullptr)) image.fail();
  return picture;
}

}  // namespace

Bytes encodePng(const Picture& picture) {
  checkPixels(picture);
  PngImage image;
  image.width = uint32_t(picture.width);
  image.height = uint32_t(picture.height);
  image.format = PNG_FORMAT_RGBA;
  // An upper bound for the allocation; writing replaces it with the bytes really used, and the
  // vector is then cut to that.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  Bytes file(size);
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, picture.pixels.data(), image.stride(), nullptr))
    throw Error(std::string("picture: ") + image.message);
  file.resize(size);
  return file;
}

// --- JPEG: its library leaves by longjmp, so no function that calls setjmp owns anything.

namespace {

struct JpegErrors : jpeg_error_mgr {
  jmp_buf leave;
  char text[JMSG_LENGTH_MAX] = "";

  JpegErrors() : jpeg_error_mgr{} {
    // Fills in all the default handlers, so it has to come before the two that are replaced below.
    jpeg_std_error(this);
    // The default handler ends the process. This one keeps the message for the exception and jumps
    // back to the setjmp in guarded() or write().
    error_exit = [](j_common_ptr context) {
      auto& errors = static_cast<JpegErrors&>(*context->err);
      errors.format_message(context, errors.text);
      longjmp(errors.leave, 1);
    };
    // The library would go on and fill up with grey where data is damaged or missing. Only these do no harm.
    emit_message = [](j_common_ptr context, int level) {
      // Negative levels are warnings; the others are trace messages, which are dropped.
      const int code = context->err->msg_code;
      if (level < 0 && code != JWRN_EXTRANEOUS_DATA && code != JWRN_ADOBE_XFORM) context->err->error_exit(context);
    };
  }
};

struct JpegReader : jpeg_decompress_struct {
  JpegErrors errors;
  explicit JpegReader(ByteView file) : jpeg_decompress_struct{} {
    // Has to be set before jpeg_create_decompress, which already reports its errors through it.
    err = &errors;
    if (!guarded([](JpegReader& r) { jpeg_create_decompress(&r); })) fail();
    file_ = file;
  }
  ~JpegReader() { jpeg_destroy_decompress(this); }

  bool readHeader() {
    return guarded([](JpegReader& r) {
      jpeg_mem_src(&r, r.file_.data(), r.file_.size());
      jpeg_read_header(&r, TRUE);
    });
  }
  // Needs readHeader() to have succeeded and `to` to be sized from that header, since rows are
  // written without a further check.
  bool readPixels(Picture& to) {
    pixels_ = to.pixels.data();
    return guarded([](JpegReader& r) {
      r.out_color_space = JCS_EXT_RGBA;
      jpeg_start_decompress(&r);
      while (r.output_scanline < r.output_height) {
        uint8_t* row = r.pixels_ + size_t(r.output_height - 1 - r.output_scanline) * r.output_width * kBytesPerPixel;
        jpeg_read_scanlines(&r, &row, 1);
      }
      jpeg_finish_decompress(&r);
    });
  }
  [[noreturn]] void fail() const { throw BadData(std::string("picture: ") + errors.text); }

 private:
  // The jump lands at setjmp, so this function must still be running when the library fails. A
  // plain function pointer admits only lambdas without captures, which is why the steps find their
  // data in the members.
  bool guarded(void (*step)(JpegReader&)) {
    if (setjmp(errors.leave)) return false;
    step(*this);
    return true;
  }
  ByteView file_;
  uint8_t* pixels_ = nullptr;
};

bool isJpeg(ByteView file) { return file.text().starts_with("\xFF\xD8"); }

Picture decodeJpeg(ByteView file) {
  JpegReader reader(file);
  if (!reader.readHeader()) reader.fail();
  Picture picture;
  makeRoom(picture, reader.image_width, reader.image_height, file.size());
  if (!reader.readPixels(picture)) reader.fail();
  return picture;
}

struct JpegWriter : jpeg_compress_struct {
  JpegErrors errors;
  // libjpeg allocates this buffer and may replace it as it grows. As a member it keeps its value
  // across the jump, and the destructor can free it after a failure too.
  uint8_t* file = nullptr;
  unsigned long size = 0;
  const Picture& picture;
  int quality;

  JpegWriter(const Picture& picture, int quality) : jpeg_compress_struct{}, picture(picture), quality(quality) {
    err = &errors;
  }
  ~JpegWriter() {
    jpeg_destroy_compress(this);
    free(file);
  }
  bool write() {
    if (setjmp(errors.leave)) return false;
    jpeg_create_compress(this);
    jpeg_mem_dest(this, &file, &size);
    image_width = JDIMENSION(picture.width);
    image_height = JDIMENSION(picture.height);
    input_components = int(kBytesPerPixel);
    // The fourth byte is skipped, which drops alpha.
    in_color_space = JCS_EXT_RGBX;
    // The defaults depend on in_color_space and reset the quality, so this call belongs between
    // the two.
    jpeg_set_defaults(this);
    jpeg_set_quality(this, quality, TRUE);
    jpeg_start_compress(this, TRUE);
    while (next_scanline < image_height) {
      // The library takes rows as non-const pointers but only reads them here.
      auto* row = const_cast<uint8_t*>(picture.pixels.data()) +
                  size_t(image_height - 1 - next_scanline) * image_width * kBytesPerPixel;
      jpeg_write_scanlines(this, &row, 1);
    }
    jpeg_finish_compress(this);
    return true;
  }
};

}  // namespace

Bytes encodeJpeg(const Picture& picture, int quality) {
  checkPixels(picture);
  JpegWriter writer(picture, quality);
  if (!writer.write()) throw Error(std::string("picture: ") + writer.errors.text);
  // Copies the bytes before the writer's destructor frees them.
  return Bytes(writer.file, writer.file + writer.size);
}

// --- Both

Picture decodePicture(ByteView file) {
  if (isPng(file)) return decodePng(file);
  if (isJpeg(file)) return decodeJpeg(file);
  throw BadData("picture: neither PNG nor JPEG");
}

// Reads only the header. The size is not held against kMaxPictureSide, so decodePicture may still
// refuse a picture whose size is given here. On false, `width` and `height` keep their values.
bool pictureSize(ByteView file, int& width, int& height) {
  if (isPng(file)) {
    PngImage image;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return false;
    width = int(image.width);
    height = int(image.height);
    return true;
  }
  if (!isJpeg(file)) return false;
  JpegReader reader(file);
  if (!reader.readHeader()) return false;
  width = int(reader.image_width);
  height = int(reader.image_height);
  return true;
}

}  // namespace platform
