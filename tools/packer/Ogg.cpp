/*
 * Turns a stereo sound in memory into the bytes of an Ogg Vorbis file. encode() feeds the samples
 * to the encoder in portions; blocks become packets, packets become pages, and append() adds the
 * pages to the result. Three header packets go first, and an empty portion at the end makes the
 * encoder give out what it still holds.
 */
#include "tools/packer/Score.h"

#include <algorithm>
#include <vorbis/vorbisenc.h>

namespace packer {

namespace {

// The page only points into the stream's memory, so its bytes are copied before the next call on
// the stream.
void append(std::vector<unsigned char>& file, const ogg_page& page)
{
    file.insert(file.end(), page.header, page.header + page.header_len);
    file.insert(file.end(), page.body, page.body + page.body_len);
}

} // namespace

std::vector<unsigned char> encode(const Stereo& sound)
{
    constexpr float quality = 0.2f;
    std::vector<unsigned char> file;
    vorbis_info info;
    vorbis_info_init(&info);
    // An empty result means that the encoder can't be set up; even a sound without samples would
    // get its headers.
    if (vorbis_encode_init_vbr(&info, 2, sampleRate, quality) != 0) {
        vorbis_info_clear(&info);
        return file;
    }
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    ogg_packet packets[3];
    ogg_page page;
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    // The flush closes the page though it isn't full, because the audio has to begin on a fresh
    // page.
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    while (ogg_stream_flush(&stream, &page)) append(file, page);

    const auto takePages = [&] {
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) append(file, page);
            }
        }
    };
    // The other side must have at least as many samples. 10000 samples go in as 4096, 4096 and
    // 1808.
    const std::size_t count = sound[0].size();
    constexpr std::size_t portion = 4096;
    for (std::size_t start = 0; start < count; start += portion) {
        const std::size_t length = std::min(portion, count - start);
        float** buffer = vorbis_analysis_buffer(&state, static_cast<int>(length));
        for (int side = 0; side < 2; ++side) std::copy_n(sound[side].begin() + start, length, buffer[side]);
        vorbis_analysis_wrote(&state, static_cast<int>(length));
        takePages();
    }
    vorbis_analysis_wrote(&state, 0); // that was all
    takePages();

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

} // namespace packer
