import { emitEvent } from '@/core/events'
import { okReply, type Envelope } from '@/core/request'
import { changeTodoStatus, type Todo } from '../api/todos'
import { TodoStatus } from '../codes'

/** True when the change went through; whoever shows to-dos hears of it. */
export async function changeTodos(request: Promise<Envelope<unknown>>): Promise<boolean> {
  const isDone = (await okReply(request)) !== undefined
  if (isDone) emitEvent('getTodoList')
  return isDone
}

/** Without a state it is one of today's, which are open. */
export const toggleTodo = ({
  id,
  status = TodoStatus.open,
}: Pick<Todo, 'id'> & { status?: number }): Promise<boolean> =>
  changeTodos(changeTodoStatus({ id, status: status === TodoStatus.open ? TodoStatus.done : TodoStatus.open }))
