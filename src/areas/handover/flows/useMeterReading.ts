import { reactive } from 'vue'
import { meterReading, type MeterReading } from '@/areas/meters/api/reading'
import { usePoll } from '@/components/common/usePoll'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import type { MeterLine } from '../api'
import { MeterName } from '../codes'
import { isSmart } from '../rules/lines'

const ALONE = { every: 1000, times: 30, silent: false }
const TOGETHER = { first: 5000, every: 3000, times: 10, silent: true }
const readTogether: string[] = [MeterName.electric, MeterName.water, MeterName.hotWater]

const hasReading = (answer: MeterReading | undefined) => (answer?.latestReading ?? null) !== null

/** Fills lines from their smart meters. A meter that fails or stays silent is marked and keeps its value. */
export function useMeterReading(lines: () => MeterLine[]) {
  const poll = usePoll()
  const progress = reactive({ show: false, isDone: false })
  let newest = 0
  /** What the lines said when the reading began. */
  let before = new Map<MeterLine, MeterLine['value']>()

  function begin(): number {
    poll.stop()
    before = new Map(lines().map(line => [line, line.value]))
    update(progress, { show: true, isDone: false })
    return ++newest
  }

  /** One meter may stand in several lines: in those of the room and of what is shared. */
  function take({ meterId }: MeterLine, answer: MeterReading | undefined): void {
    for (const line of lines().filter(one => one.meterId === meterId)) {
      // Whoever has closed the pop-up may have read it by eye meanwhile.
      if (before.has(line) && line.value !== before.get(line)) continue
      line.readErrorFlag = !hasReading(answer)
      if (!answer || line.readErrorFlag) continue
      line.value = Number(answer.latestReading)
      line.valueType = answer.billingMethod ?? line.valueType
      line.disabledFul ||= isSmart(line)
    }
  }

  /** True when the meter took its time to answer. */
  async function read(line: MeterLine, { silent, ...timing }: typeof ALONE, run: number): Promise<boolean> {
    const { start, result } = line.name === MeterName.electric ? meterReading.electric : meterReading.water
    const id = line.meterId!
    const started = (await okReply(start({ id }, { silent })))?.data
    if (run !== newest) return false
    const operationId = started?.operationId
    if (hasReading(started) || !operationId) {
      take(line, started)
      return false
    }

    async function ask() {
      const reply = await okReply(result({ id, operationId: operationId! }, { silent }))
      if (!reply && run === newest) line.readErrorFlag = true
      return reply?.data
    }
    const end = await poll.run({ ...timing, key: id, ask, until: hasReading })
    if (end.how !== 'stopped') take(line, end.value)
    return end.how === 'done'
  }

  async function readOne(line: MeterLine): Promise<void> {
    const run = begin()
    const hasWaited = await read(line, ALONE, run)
    if (run !== newest) return
    progress.isDone = !line.readErrorFlag
    // Who has waited for it sees it come; an answer at once would be gone before it is read.
    if (hasWaited) setTimeout(() => run === newest && (progress.show = false), ALONE.every)
    else if (!progress.isDone) progress.show = false
  }

  async function readAll(): Promise<void> {
    const meters = lines().filter(line => isSmart(line) && !line.isCleared && readTogether.includes(line.name))
    if (meters.length === 0) return toast('暂无获取最新读数')
    const run = begin()
    const each = new Map(meters.map(line => [line.meterId, line]))
    await Promise.all([...each.values()].map(line => read(line, TOGETHER, run)))
    if (run === newest) progress.show = false
  }

  return { progress, readOne, readAll }
}
