# Everything below the engine comes from Debian's packages; tools/install-packages lists them.
find_package(PkgConfig REQUIRED)
pkg_check_modules(SDL REQUIRED IMPORTED_TARGET sdl2 SDL2_image SDL2_mixer)
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)
pkg_check_modules(GLES REQUIRED IMPORTED_TARGET glesv2)
pkg_check_modules(CURL REQUIRED IMPORTED_TARGET libcurl)
pkg_check_modules(SQLCIPHER REQUIRED IMPORTED_TARGET sqlcipher)
pkg_check_modules(CRYPTO REQUIRED IMPORTED_TARGET libcrypto++)
pkg_check_modules(PUGIXML REQUIRED IMPORTED_TARGET pugixml)
pkg_check_modules(MINIZIP REQUIRED IMPORTED_TARGET minizip)
pkg_check_modules(RSVG REQUIRED IMPORTED_TARGET librsvg-2.0)
pkg_check_modules(VORBIS REQUIRED IMPORTED_TARGET vorbisenc vorbis ogg)
pkg_check_modules(WEBP REQUIRED IMPORTED_TARGET libwebp)
pkg_check_modules(FONTCONFIG REQUIRED IMPORTED_TARGET fontconfig)
find_package(Threads REQUIRED)
find_path(JNI_HEADERS jni.h PATH_SUFFIXES android/nativehelper android REQUIRED)

add_library(libraries INTERFACE)
target_link_libraries(libraries INTERFACE
    PkgConfig::SDL PkgConfig::WEBP PkgConfig::FREETYPE PkgConfig::GLES PkgConfig::CURL PkgConfig::SQLCIPHER PkgConfig::CRYPTO PkgConfig::PUGIXML
    PkgConfig::MINIZIP Threads::Threads)
target_include_directories(libraries SYSTEM INTERFACE ${JNI_HEADERS})
target_compile_definitions(libraries INTERFACE SQLITE_HAS_CODEC RAPIDJSON_HAS_STDSTRING=1)
