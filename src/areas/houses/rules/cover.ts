import type { CoverPicture } from '../api/board'
import { appendUrlParams } from '@/core/text'

const VIDEO = 1
/** The file store draws the frame at the first second. */
const STILL = 'x-oss-process=video/snapshot,t_1000,f_jpg,w_0,h_0,m_fast'

/** What stands for a house in a list: of a video one of its frames. */
export const coverUrl = (cover: CoverPicture | undefined): string | undefined =>
  cover?.fileType === VIDEO ? appendUrlParams(cover.fileUrl, STILL) : cover?.fileUrl
