import { confirm } from '@/components/overlay/dialogs'
import { useScreen } from '@/core/navigation'

/**
 * Asks before a long form is left with something typed. `entered` is what the user enters, without what the form
 * goes on to load by itself; the function that is answered says that the form now stands as it was opened.
 */
export function useLeaveQuestion(entered: () => unknown, subject = '合同信息'): () => void {
  const { onBack, finish } = useScreen()
  let untouched: string | undefined
  onBack(() => {
    if (untouched === undefined || JSON.stringify(entered()) === untouched) return false
    void confirm({
      title: '确定放弃填写吗？',
      tips: `已填写的${subject}不会保存`,
      confirmText: '放弃',
      cancelText: '继续填写',
      danger: true,
    }).then(leaves => leaves && finish())
    return true
  })
  return () => void (untouched = JSON.stringify(entered()))
}
