import { NalWriter } from './NalWriter';
import type { Picture } from './Picture';

export const FRAME_RATE = 25;

const NAL_TYPE = { slice: 1, keySlice: 5, sequenceParameters: 7, pictureParameters: 8 };
const SLICE_TYPE = { predicted: 5, intra: 7 };
const RAW_BLOCK_TYPE = { inIntraSlice: 25, inPredictedSlice: 30 };
const CONSTRAINED_BASELINE_LEVEL_4_1 = 0x42c029;
const BT_709 = 1;
const FRAME_NUMBER_BITS = 4;

export interface ParameterSets {
  sequence: Buffer;
  picture: Buffer;
}

export interface Frame {
  isKey: boolean;
  slice: Buffer;
  /** The parameters of the stream, which come with the first frame and whenever the size changes. */
  parameterSets?: ParameterSets;
}

/** Codes frames without loss or search. A macroblock is sent raw (I_PCM), or skipped (P_Skip) if it has not changed. */
export class H264Encoder {
  private previous?: Picture;
  private framesSinceKey = 0;
  private keyCount = 0;

  encode(picture: Picture, wantsKey: boolean): Frame {
    const { previous } = this;
    this.previous = picture;
    if (previous?.columns !== picture.columns || previous.rows !== picture.rows) {
      const parameterSets = { sequence: writeSequenceParameters(picture), picture: writePictureParameters() };
      return { isKey: true, slice: this.writeKeySlice(picture), parameterSets };
    }
    return { isKey: wantsKey, slice: wantsKey ? this.writeKeySlice(picture) : this.writeChanges(picture, previous) };
  }

  private writeKeySlice(picture: Picture): Buffer {
    this.framesSinceKey = 0;
    const unit = this.beginSlice(NAL_TYPE.keySlice, SLICE_TYPE.intra)
      .golomb(this.keyCount++ % 2) // idr_pic_id
      .bits(2, 0); // no_output_of_prior_pics_flag, long_term_reference_flag
    endSliceHeader(unit);
    for (let index = 0; index < picture.columns * picture.rows; index++) {
      unit.golomb(RAW_BLOCK_TYPE.inIntraSlice).alignedBytes(picture.getBlock(index));
    }
    return unit.finish();
  }

  private writeChanges(picture: Picture, previous: Picture): Buffer {
    this.framesSinceKey++;
    // With these three flags the list of reference pictures stays as it is by default.
    const unit = this.beginSlice(NAL_TYPE.slice, SLICE_TYPE.predicted).bits(3, 0);
    endSliceHeader(unit);
    let skipped = 0;
    for (let index = 0; index < picture.columns * picture.rows; index++) {
      const block = picture.getBlock(index);
      if (block.equals(previous.getBlock(index))) {
        skipped++;
      } else {
        unit.golomb(skipped).golomb(RAW_BLOCK_TYPE.inPredictedSlice).alignedBytes(block);
        skipped = 0;
      }
    }
    if (skipped > 0) unit.golomb(skipped);
    return unit.finish();
  }

  private beginSlice(nalType: number, sliceType: number): NalWriter {
    return new NalWriter(nalType)
      .golomb(0) // first_mb_in_slice
      .golomb(sliceType)
      .golomb(0) // pic_parameter_set_id
      .bits(FRAME_NUMBER_BITS, this.framesSinceKey % 2 ** FRAME_NUMBER_BITS);
  }
}

function endSliceHeader(unit: NalWriter): void {
  unit
    .golomb(0) // slice_qp_delta
    .golomb(1); // disable_deblocking_filter_idc
}

function writeSequenceParameters({ columns, rows }: Picture): Buffer {
  return new NalWriter(NAL_TYPE.sequenceParameters)
    .bits(24, CONSTRAINED_BASELINE_LEVEL_4_1)
    .golomb(0) // seq_parameter_set_id
    .golomb(FRAME_NUMBER_BITS - 4)
    .golomb(2) // pic_order_cnt_type: shown in the order of decoding
    .golomb(1) // max_num_ref_frames
    .bits(1, 0) // gaps_in_frame_num_value_allowed_flag
    .golomb(columns - 1)
    .golomb(rows - 1)
    .bits(4, 0b1101) // frame_mbs_only_flag, direct_8x8_inference_flag, no cropping, VUI follows
    .bits(2, 0) // no aspect ratio, no overscan
    .bits(6, 0b1_101_0_1) // a signal type: format unspecified, limited range, colours follow
    .bits(8, BT_709) // colour_primaries
    .bits(8, BT_709) // transfer_characteristics
    .bits(8, BT_709) // matrix_coefficients
    .bits(2, 0b01) // no chroma location, timing follows
    .bits(32, 1) // num_units_in_tick
    .bits(32, 2 * FRAME_RATE) // time_scale
    .bits(4, 0) // no fixed rate, no HRD of either kind, no picture structure
    .bits(2, 0b11) // restrictions follow, motion_vectors_over_pic_boundaries_flag
    .golomb(0) // max_bytes_per_pic_denom
    .golomb(0) // max_bits_per_mb_denom
    .golomb(15) // log2_max_mv_length_horizontal
    .golomb(15) // log2_max_mv_length_vertical
    .golomb(0) // max_num_reorder_frames: without it a decoder holds frames back
    .golomb(1) // max_dec_frame_buffering
    .finish();
}

function writePictureParameters(): Buffer {
  return new NalWriter(NAL_TYPE.pictureParameters)
    .golomb(0) // pic_parameter_set_id
    .golomb(0) // seq_parameter_set_id
    .bits(2, 0) // CAVLC, no field order
    .golomb(0) // num_slice_groups_minus1
    .golomb(0) // num_ref_idx_l0_default_active_minus1
    .golomb(0) // num_ref_idx_l1_default_active_minus1
    .bits(3, 0) // no weighted prediction
    .golomb(0) // pic_init_qp_minus26
    .golomb(0) // pic_init_qs_minus26
    .golomb(0) // chroma_qp_index_offset
    .bits(3, 0b100) // slices control the deblocking, no constrained intra prediction, no redundant pictures
    .finish();
}
