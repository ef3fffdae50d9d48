import { expect, it } from 'vitest'
import { useLatest } from './useLatest'

it('applies only the newest answer of a kind, and settles after the questions that it asks in turn', async () => {
  const latest = useLatest<'term' | 'periods'>()
  const applied: string[] = []
  let answerOld = (_answer: string) => {}
  const old = latest.run('term', new Promise<string>(answer => (answerOld = answer)), answer => applied.push(answer))
  const later = () => new Promise<string>(answer => setTimeout(answer, 0, 'periods'))
  void latest.run('term', Promise.resolve('new'), answer => {
    applied.push(answer)
    void latest.run('periods', later(), next => applied.push(next))
  })
  await latest.settled()
  answerOld('old')
  await old
  expect(applied).toEqual(['new', 'periods'])
})
