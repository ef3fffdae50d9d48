import { OnlineStatus } from '@/areas/devices/codes'

export const onlineStatusOf = ({ isOnline }: { isOnline: boolean }) => ({
  onlineStatus: isOnline ? OnlineStatus.online : OnlineStatus.offline,
  onlineStatusName: isOnline ? '在线' : '离线',
})
