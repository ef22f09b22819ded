import { brokerViews } from '@/brokers/ui/brokerViews';

export default brokerViews.AccountDetailScreen;
