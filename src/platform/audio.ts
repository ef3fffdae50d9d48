import { attempt, type PlatformResult } from './result'

let sounding: HTMLAudioElement | undefined

/** Plays a sound; the one that was playing pauses and keeps its place. */
export function playAlone(audio: HTMLAudioElement): Promise<PlatformResult> {
  if (sounding !== audio) sounding?.pause()
  sounding = audio
  return attempt(() => audio.play())
}
